// Measures servers that share one PostgreSQL: sharedbenchmark [farms] [most servers]. For one, two, four ... servers it prints
// the packs per second, and the CPU time that a pack takes on a server and in the database, in milliseconds. Other work on the
// machine hardly changes the CPU times.
#include <sys/wait.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>

#include "FarmContent.h"
#include "Farmers.h"
#include "server/Cluster.h"
#include "server/GameServer.h"
#include "web/WebServer.h"

namespace {

using Clock = std::chrono::steady_clock;

constexpr int kConnections = 256, kSeconds = 4;

// Name, parent and CPU seconds of a process. All stay empty when it has ended.
struct Work {
    std::string name;
    pid_t parent = 0;
    double seconds = 0;
    explicit Work(const std::string& process) {
        std::ifstream file("/proc/" + process + "/stat");
        std::string word, text((std::istreambuf_iterator<char>(file)), {});
        const std::size_t end = text.rfind(')');
        if (end == text.npos) return;
        name = text.substr(text.find('(') + 1, end - text.find('(') - 1);
        std::istringstream rest(text.substr(end + 2));
        rest >> word >> parent;
        double user = 0, system = 0;
        for (int i = 5; i < 14; ++i) rest >> word;
        rest >> user >> system;
        seconds = (user + system) / double(sysconf(_SC_CLK_TCK));
    }
};

double WorkOfDatabase() {
    double all = 0;
    for (const auto& process : std::filesystem::directory_iterator("/proc")) {
        const std::string id = process.path().filename();
        if (id[0] < '0' || id[0] > '9') continue;
        const Work work(id);
        if (work.name == "postgres" && (work.parent == getpid() || Work(std::to_string(work.parent)).parent == getpid()))
            all += work.seconds;
    }
    return all;
}

// Fills the database with copies of one farm, each for a player of its own.
void Fill(const ServerOptions& options, int farms) {
    GameServer server(options);
    Requests::SessionAuth login;
    login.Uid = "gen_player_0";
    login.Auth.Sig = CryptoUtils::GetMD5Hash(login.Uid + "_key");
    const Requests::BaseData pack{.Pack = {{Requests::PackEntry({1, "session.auth", 0}, login)}}, .Rid = 1, .Sid = "1000000000"};
    const GameServer::Request request{.IsPost = true, .Path = "/api", .Text = ToJson(pack)};
    server.Answer({&request, 1});
    const std::string seq = std::to_string(server.PlayerOf("gen_player_0")->ShortUid);
    const auto sql = Server::OpenPostgres(options.Database);
    const std::string all = "generate_series(1, " + std::to_string(farms) + ") g WHERE seq = " + seq;
    sql->Do(
        "INSERT INTO player (seq, version, login, seen, name, level, data, since) SELECT seq + g, version, 'gen_player_' || g, "
        "seen, name, level, replace(replace(data, '\"seq\":" +
            seq + "', '\"seq\":' || (seq + g)), '\"p" + seq +
            "\"', '\"p' || (seq + g) "
            "|| '\"'), since FROM player, " +
            all,
        {});
    sql->Do("INSERT INTO piece (seq, list, piece, data) SELECT seq + g, list, piece, data FROM piece, " + all, {});
    sql->Do("UPDATE counter SET value = value + " + std::to_string(farms) + " WHERE name = 'player'", {});
    sql->Do("ANALYZE", {});
}

// Logs in, waits for the start signal, plays for kSeconds and reports how many packs were answered.
[[noreturn]] void Play(int orders, int results, int first) {
    std::vector<Farmer> farmers(kConnections, Farmer{});
    std::vector<pollfd> connections;
    const std::int64_t now = LogInAll(orders, farmers, connections, first);
    double packs = 0;
    char go = 0;
    if (write(results, &packs, sizeof packs) != sizeof packs || read(orders, &go, 1) != 1) _exit(1);
    for (Farmer& one : farmers) one.Harvest(now);
    for (const auto end = Clock::now() + std::chrono::seconds(kSeconds); Clock::now() < end;) {
        poll(connections.data(), connections.size(), 100);
        for (std::size_t i = 0; i < connections.size(); ++i)
            if (connections[i].revents && farmers[i].Receive()) {
                ++packs;
                if (farmers[i].next < farmers[i].slots.size()) farmers[i].Harvest(now);
            }
    }
    _exit(write(results, &packs, sizeof packs) == sizeof packs ? 0 : 1);
}

struct Process {
    pid_t id = 0;
    int orders[2], results[2];
    template <class Run>
    explicit Process(Run run) {
        if (pipe(orders) != 0 || pipe(results) != 0) throw std::runtime_error("no pipe");
        id = fork();
        if (id == 0) run(orders[0], results[1]);
    }
    void Tell(const auto& order) {
        if (write(orders[1], &order, sizeof order) != sizeof order) throw std::runtime_error("a process is gone");
    }
    template <class Answer>
    Answer Receive() {
        Answer answer{};
        if (read(results[0], &answer, sizeof answer) != sizeof answer) throw std::runtime_error("a process is gone");
        return answer;
    }
    void End() {
        kill(id, SIGKILL);
        waitpid(id, nullptr, 0);
    }
};

void Measure(const ServerOptions& options, int servers, int farms) {
    std::vector<std::unique_ptr<Process>> running, playing;
    for (int i = 0; i < servers; ++i) {
        running.push_back(std::make_unique<Process>([&](int, int results) {
            prctl(PR_SET_PDEATHSIG, SIGKILL);
            GameServer server(options);
            const WebServer web(server, {.ConnectionsPerAddress = 1000});
            const int port = web.Port();
            if (write(results, &port, sizeof port) != sizeof port) _exit(1);
            for (;;) pause();  // until the benchmark kills this process
        }));
        playing.push_back(std::make_unique<Process>(
            [&](int orders, int results) { Play(orders, results, 1 + farms / servers * i + servers * kConnections); }));
        playing.back()->Tell(running.back()->Receive<int>());
    }
    for (auto& one : playing) one->Receive<double>();
    const auto work = [&] {
        double all = 0;
        for (auto& one : running) all += Work(std::to_string(one->id)).seconds;
        return all;
    };
    const double before = work(), database = WorkOfDatabase();
    const auto begin = Clock::now();
    for (auto& one : playing) one->Tell(char(1));
    double packs = 0;
    for (auto& one : playing) packs += one->Receive<double>();
    const double seconds = std::chrono::duration<double>(Clock::now() - begin).count();
    std::printf("%d servers, %d farms: %.0f packs/s, %.2f ms of CPU time for each on the server, %.2f ms in the database\n",
                servers, farms, packs / seconds, (work() - before) * 1000 / packs, (WorkOfDatabase() - database) * 1000 / packs);
    std::fflush(stdout);
    for (auto* all : {&running, &playing})
        for (auto& one : *all) one->End();
}

}  // namespace

int main(int count, char** words) {
    const int farms = count > 1 ? std::atoi(words[1]) : 30000, most = count > 2 ? std::atoi(words[2]) : 4;
    const FarmContent content(Beginner(100));
    Cluster cluster(true);
    const ServerOptions options{.Content = content.Path, .Database = cluster.NewDatabase(), .Key = "key"};
    Fill(options, farms);
    for (int servers = 1; servers <= most; servers *= 2) Measure(options, servers, farms);
}
