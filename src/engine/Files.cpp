#include "engine/Files.h"

#include <dirent.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <map>

#include "base/Json.h"
#include "base/Log.h"

namespace {
std::string dataFolder, contentFolder;

std::string Joined(const std::string& folder, std::string_view name) {
    return name.empty() ? folder : folder + "/" + std::string(name);
}

std::string UserDataFolder() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return std::string(data) + "/plowmere";
    if (const char* home = std::getenv("HOME"); home && *home) return std::string(home) + "/.local/share/plowmere";
    return "/tmp/plowmere-" + std::to_string(getuid());
}

// Beside the program, or above the folder that it was built in.
std::string ShippedFolder() {
    char path[4096];
    ssize_t length = readlink("/proc/self/exe", path, sizeof path);
    std::string folder(path, std::size_t(std::max<ssize_t>(0, length)));
    for (int up = 0; up < 4; ++up) {
        folder.resize(std::min(folder.rfind('/'), folder.size()));
        if (Files::Exists(folder + "/content/templates")) break;
    }
    return folder + "/content";
}

bool Warn(const std::string& path) {
    LogLine(LogLevel::Warning, "The file " + path + " cannot be written: " + std::strerror(errno));
    return false;
}
}  // namespace

std::optional<std::string> Files::Read(const std::string& path) {
    int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return {};
    std::string bytes;
    struct stat about;
    if (fstat(file, &about) == 0 && about.st_size > 0) bytes.resize(std::size_t(about.st_size));
    std::size_t have = 0;
    for (;;) {
        if (have == bytes.size()) bytes.resize(have + 65536);
        ssize_t count = read(file, bytes.data() + have, bytes.size() - have);
        if (count < 0 && errno == EINTR) continue;
        if (count < 0) return close(file), std::nullopt;
        if (count == 0) break;
        have += std::size_t(count);
    }
    close(file);
    bytes.resize(have);
    return bytes;
}

bool Files::Write(const std::string& path, std::string_view bytes) {
    std::string folder = path.substr(0, std::max<std::size_t>(1, std::min(path.rfind('/'), path.size())));
    if (path.find('/') == path.npos) folder = ".";
    if (!MakeFolder(folder)) return Warn(path);
    std::string part = path + ".part" + std::to_string(getpid());
    int file = open(part.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    if (file < 0) return Warn(path);
    bool good = true;
    while (good && !bytes.empty()) {
        ssize_t count = write(file, bytes.data(), bytes.size());
        if (count < 0 && errno == EINTR) continue;
        good = count > 0;
        if (good) bytes.remove_prefix(std::size_t(count));
    }
    good = good && fsync(file) == 0;
    int error = errno;
    close(file);
    if (!good || rename(part.c_str(), path.c_str()) != 0) {
        if (!good) errno = error;
        Warn(path);
        unlink(part.c_str());
        return false;
    }
    // The new name is in the folder, which has to reach the disk as well.
    if (int above = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC); above >= 0) fsync(above), close(above);
    return true;
}

bool Files::Exists(const std::string& path) { return access(path.c_str(), F_OK) == 0; }
bool Files::Remove(const std::string& path) { return unlink(path.c_str()) == 0; }

bool Files::MakeFolder(const std::string& path) {
    if (path.empty() || mkdir(path.c_str(), 0755) == 0) return true;
    if (errno == EEXIST) return true;
    if (errno != ENOENT) return false;
    auto slash = path.rfind('/');
    return slash != path.npos && slash > 0 && MakeFolder(path.substr(0, slash)) && (mkdir(path.c_str(), 0755) == 0 || errno == EEXIST);
}

std::vector<std::string> Files::List(const std::string& folder) {
    std::vector<std::string> names;
    if (DIR* open = opendir(folder.c_str())) {
        while (const dirent* entry = readdir(open))
            if (entry->d_name[0] != '.') names.emplace_back(entry->d_name);
        closedir(open);
    }
    std::sort(names.begin(), names.end());
    return names;
}

std::string Files::Data(std::string_view name) {
    if (dataFolder.empty()) dataFolder = UserDataFolder();
    return Joined(dataFolder, name);
}

std::string Files::Content(std::string_view name) {
    if (contentFolder.empty()) contentFolder = ShippedFolder();
    return Joined(contentFolder, name);
}
void Files::SetContentFolder(std::string folder) { contentFolder = std::move(folder); }

// ---- preferences -------------------------------------------------------------------------------

namespace {
using Texts = std::map<std::string, std::string>;
std::optional<Texts> kept;   // none until somebody asks
bool changed = false;

Texts& Kept() {
    if (kept) return *kept;
    kept.emplace();
    std::string path = Files::Data("preferences.json"), error;
    if (auto text = Files::Read(path); text && !FromJson(*text, *kept, &error)) {
        LogLine(LogLevel::Error, "The preferences cannot be read and begin anew; the old ones are in " + path + ".broken: " + error);
        Files::Write(path + ".broken", *text);
        kept->clear();
    }
    return *kept;
}
}  // namespace

void Files::SetDataFolder(std::string folder) {
    dataFolder = std::move(folder);
    kept.reset();
    changed = false;
}

bool Preferences::Has(std::string_view key) { return Kept().contains(std::string(key)); }

std::string Preferences::Get(std::string_view key, std::string_view otherwise) {
    auto found = Kept().find(std::string(key));
    return found == Kept().end() ? std::string(otherwise) : found->second;
}

void Preferences::Set(std::string_view key, std::string_view value) {
    std::string& text = Kept()[std::string(key)];
    changed |= text != value || value.empty();
    text = value;
}

void Preferences::Remove(std::string_view key) { changed |= Kept().erase(std::string(key)) > 0; }

bool Preferences::Flush() {
    if (!changed) return true;
    if (!Files::Write(Files::Data("preferences.json"), ToJson(Kept()))) return false;
    changed = false;
    return true;
}
