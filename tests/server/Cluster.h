#pragma once

#include <pwd.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <thread>

#include "TempFolder.h"
#include "server/Postgres.h"

// A real PostgreSQL in a temporary folder, reached by a socket there. It ends with the test program, however that ends.
class Cluster {
 public:
    // One server is enough for all tests of a program. Each test gets a database of its own.
    static Cluster& One() {
        static Cluster one;
        return one;
    }
    // With `isSafe`, committed data survives a power failure. Tests don't need that, and are faster without it.
    explicit Cluster(bool isSafe = false) : _isSafe(isSafe) {
        // PostgreSQL refuses to run as root, so it runs as the user of its package.
        if (geteuid() == 0) _user = getpwnam("postgres");
        if (_user && chown(_folder.Path.c_str(), _user->pw_uid, _user->pw_gid) != 0)
            throw std::runtime_error("the folder cannot be given away");
        int status = 0;
        waitpid(Run({"initdb", "-D", Data(), "-A", "trust", "-U", "farm", "--no-sync", "--locale=C", "-E", "UTF8"}), &status, 0);
        if (status != 0) throw std::runtime_error("initdb failed");
        Start();
    }
    ~Cluster() { Kill(); }

    // Creates a database and returns its address, for ServerOptions::Database.
    std::string NewDatabase() {
        const std::string name = "test" + std::to_string(++_databases);
        Server::OpenPostgres(Address())->Do("CREATE DATABASE " + name);
        return Address(name);
    }

    void Kill() {
        kill(_process, SIGKILL);
        waitpid(_process, nullptr, 0);
    }
    // Returns when the server accepts connections. After a Kill it repairs itself first.
    void Start() {
        _process = Run(
            {"postgres", "-D", Data(), "-k", _folder.Path, "-c", "listen_addresses=", "-c", _isSafe ? "fsync=on" : "fsync=off"});
        for (int tries = 0;; ++tries) {
            try {
                Server::OpenPostgres(Address());
                return;
            } catch (const Server::SqlLost&) {
                if (tries == 200) throw;
                std::this_thread::sleep_for(std::chrono::milliseconds(50));
            }
        }
    }

 private:
    std::string Address(const std::string& database = "postgres") const {
        return "postgresql:///" + database + "?user=farm&host=" + _folder.Path;
    }
    std::string Data() const { return _folder.Path + "/data"; }

    // The folder of the newest installed version.
    static std::string Programs() {
        std::string newest;
        std::error_code none;
        for (const auto& version : std::filesystem::directory_iterator("/usr/lib/postgresql", none))
            newest = std::max(newest, version.path().string() + "/bin/");
        return newest;
    }

    pid_t Run(std::vector<std::string> words) {
        words[0] = Programs() + words[0];
        std::vector<char*> arguments;
        for (std::string& word : words) arguments.push_back(word.data());
        arguments.push_back(nullptr);
        const pid_t process = fork();
        if (process != 0) return process;
        if (_user && (setgid(_user->pw_gid) != 0 || setuid(_user->pw_uid) != 0)) _exit(1);
        prctl(PR_SET_PDEATHSIG, SIGQUIT);
        if (!std::freopen((_folder.Path + "/log").c_str(), "a", stdout) || dup2(1, 2) < 0) _exit(1);
        execv(arguments[0], arguments.data());
        _exit(1);
    }

    TempFolder _folder;
    const bool _isSafe;
    passwd* _user = nullptr;
    pid_t _process = 0;
    int _databases = 0;
};
