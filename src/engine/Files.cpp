#include "engine/Files.h"

#include <dirent.h>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <map>
#include <mutex>
#include <thread>
#include <utility>

#include "base/Json.h"
#include "base/Log.h"
#include "base/Paths.h"

inline namespace Engine {

namespace {
std::string dataFolder, contentFolder;
Files::ByName replacements;

std::string Joined(const std::string& folder, std::string_view name) {
    return name.empty() ? folder : folder + "/" + std::string(name);
}

std::string UserDataFolder() {
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return std::string(data) + "/plowmere";
    if (const char* home = std::getenv("HOME"); home && *home) return std::string(home) + "/.local/share/plowmere";
    return "/tmp/plowmere-" + std::to_string(getuid());
}

std::mutex failedLock;
std::map<std::string, int> failed;  // errno of the files whose last Write has failed

// Logs why a file cannot be written, but only once while the reason stays the same: the game tries again and again.
bool Warn(const std::string& path) {
    const int reason = errno;
    {
        std::lock_guard guard(failedLock);
        if (std::exchange(failed[path], reason) == reason) return false;
    }
    LogLine(LogLevel::Warning, "The file " + path + " cannot be written: " + std::strerror(reason));
    return false;
}

bool NoteWritten(const std::string& path) {
    std::lock_guard guard(failedLock);
    failed.erase(path);
    return true;
}
}  // namespace

std::optional<std::string> Files::Read(const std::string& path) {
    int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return {};
    std::string bytes;
    struct stat about;
    if (fstat(file, &about) == 0 && about.st_size > 0) {
        bytes.reserve(std::size_t(about.st_size) + 64);  // the JSON parser needs free room behind the text
        bytes.resize(std::size_t(about.st_size) + 1);    // one more, so that read() finds the end without growing the text
    }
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

namespace {
std::string FolderOf(const std::string& path) {
    auto slash = path.rfind('/');
    return slash == path.npos ? "." : slash == 0 ? "/" : path.substr(0, slash);
}

// Waits until a file, or a folder's list of files, is on the disk, so that it survives a power failure.
bool Sync(const std::string& path) {
    int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return false;
    bool good = fsync(file) == 0;
    close(file);
    return good;
}

// Writes a temporary file beside it and renames that. With `sync` it also waits until the disk has confirmed.
bool Replace(const std::string& path, std::string_view bytes, bool sync) {
    if (!Files::MakeFolder(FolderOf(path))) return Warn(path);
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
    good = good && (!sync || fsync(file) == 0);
    int error = errno;
    close(file);
    if (good && rename(part.c_str(), path.c_str()) == 0) return NoteWritten(path) && (!sync || Sync(FolderOf(path)));
    if (!good) errno = error;
    Warn(path);
    unlink(part.c_str());
    return false;
}
}  // namespace

bool Files::Write(const std::string& path, std::string_view bytes) { return Replace(path, bytes, true); }

std::optional<std::string> Files::WriteFirst(const std::string& path, std::string_view bytes) {
    const std::string mine = path + ".mine" + std::to_string(getpid());
    if (Read(path) == "") unlink(path.c_str());
    if (Write(mine, bytes)) (void)!link(mine.c_str(), path.c_str());  // fails if the file exists, as intended
    unlink(mine.c_str());
    return Read(path);
}

bool Files::Append(const std::string& path, std::string_view text, std::size_t kept) {
    std::FILE* file = std::fopen(path.c_str(), "a");
    if (!file && MakeFolder(FolderOf(path))) file = std::fopen(path.c_str(), "a");
    if (!file) return false;
    const bool isWritten = std::fwrite(text.data(), 1, text.size(), file) == text.size() && std::fflush(file) == 0;
    const bool isLong = std::ftell(file) > long(2 * kept);
    std::fclose(file);
    if (isLong) KeepEnd(path, kept);
    return isWritten;
}

void Files::KeepEnd(const std::string& path, std::size_t bytes) {
    const auto text = Read(path);
    if (!text || text->size() <= bytes) return;
    const std::size_t line = text->find('\n', text->size() - bytes);
    Write(path, "...\n" + (line == text->npos ? "" : text->substr(line + 1)));
}

bool Files::Exists(const std::string& path) { return access(path.c_str(), F_OK) == 0; }
bool Files::Remove(const std::string& path) { return unlink(path.c_str()) == 0; }

bool Files::MakeFolder(const std::string& path) {
    if (path.empty() || mkdir(path.c_str(), 0755) == 0) return true;
    if (errno == EEXIST) return true;
    if (errno != ENOENT) return false;
    auto slash = path.rfind('/');
    return slash != path.npos && slash > 0 && MakeFolder(path.substr(0, slash)) &&
           (mkdir(path.c_str(), 0755) == 0 || errno == EEXIST);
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
    if (contentFolder.empty()) contentFolder = ContentFolder();
    if (const auto found = replacements.find(name); found != replacements.end()) return found->second;
    return Joined(contentFolder, name);
}

std::vector<std::string> Files::ListContent(const std::string& folder) {
    std::vector<std::string> names = List(Content(folder));
    for (auto at = replacements.lower_bound(folder + "/"); at != replacements.end() && at->first.starts_with(folder + "/"); ++at)
        names.push_back(at->first.substr(folder.size() + 1));
    std::sort(names.begin(), names.end());
    names.erase(std::unique(names.begin(), names.end()), names.end());
    return names;
}

void Files::ReplaceContent(ByName files) { replacements = std::move(files); }
void Files::SetContentFolder(std::string folder) { contentFolder = std::move(folder); }

// ---- preferences -------------------------------------------------------------------------------

namespace {
using Texts = std::map<std::string, std::string>;
std::optional<Texts> kept;  // empty: not read from the file yet
bool changed = false;

std::string PreferencesFile() { return Files::Data("preferences.json"); }

bool ReadTexts(const std::string& path, Texts& texts, std::string& error) {
    auto text = Files::Read(path);
    return text && FromJson(*text, texts, &error);
}

Texts& Kept() {
    if (kept) return *kept;
    kept.emplace();
    std::string path = PreferencesFile(), error, ignored;
    if (!Files::Exists(path) && !Files::Exists(path + ".old")) return *kept;
    if (ReadTexts(path, *kept, error)) return *kept;
    kept->clear();
    (void)!rename(path.c_str(), (path + ".broken").c_str());
    bool saved = ReadTexts(path + ".old", *kept, ignored);
    if (!saved) kept->clear();
    LogLine(LogLevel::Error, "The preferences cannot be read; " +
                                 std::string(saved ? "the previous ones are used" : "all are reset") +
                                 ". The damaged file is kept as " + path + ".broken: " + error);
    return *kept;
}

// Waits in a thread until the disk has confirmed the preferences, which may take several frames. Until then Flush leaves the
// last confirmed version beside them, as ".old".
class LazySync {
 public:
    ~LazySync() { Finish(); }
    bool Busy() const { return _busy; }
    void Begin(std::string path) {
        _again = true;
        if (_busy.exchange(true)) return;
        Finish();
        _thread = std::thread([this, path = std::move(path)] {
            do {
                while (_again.exchange(false)) Sync(path), Sync(FolderOf(path));
                _busy = false;
            } while (_again && !_busy.exchange(true));
        });
    }
    void Finish() {
        if (_thread.joinable()) _thread.join();
    }

 private:
    std::thread _thread;
    std::atomic<bool> _busy = false, _again = false;
} lazySync;
}  // namespace

void Files::SetDataFolder(std::string folder) {
    lazySync.Finish();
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
    std::string path = PreferencesFile(), old = path + ".old";
    if (!lazySync.Busy() && Files::Exists(path)) {
        unlink(old.c_str());
        (void)!link(path.c_str(), old.c_str());
    }
    if (!Replace(path, ToJson(Kept()), false)) return false;
    lazySync.Begin(path);
    changed = false;
    return true;
}

}  // namespace Engine
