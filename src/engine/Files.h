#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

inline namespace Engine {

class Files {
 public:
    static std::optional<std::string> Read(const std::string& path);
    // Replaces the file completely or not at all, even if the power fails: writes a temporary file beside it and renames that.
    // Returns false and logs a warning when it fails; if it fails repeatedly for the same reason, only once.
    static bool Write(const std::string& path, std::string_view bytes);
    // Writes the file unless one with any content exists. Returns the file's content afterwards, so that programs started at
    // the same time all get the same content.
    static std::optional<std::string> WriteFirst(const std::string& path, std::string_view bytes);
    // Adds the text to the end of a log file. When the file has grown to twice `kept` bytes, keeps only its end. Returns false
    // when the text could not be written.
    static bool Append(const std::string& path, std::string_view text, std::size_t kept);
    // Cuts a file that is longer than `bytes` down to its last lines, and puts a line "..." before them.
    static void KeepEnd(const std::string& path, std::size_t bytes);
    static bool Exists(const std::string& path);
    static bool Remove(const std::string& path);
    static bool MakeFolder(const std::string& path);                  // with its parent folders
    static std::vector<std::string> List(const std::string& folder);  // names, sorted

    // The folder of the files that the game writes, or the path of one of them: Data("static.json").
    static std::string Data(std::string_view name = {});
    static void SetDataFolder(std::string folder);  // "": the user's own data folder
    // The path of a file that was installed with the game, such as Content("sounds/tap.ogg"), or of the file that replaces it.
    static std::string Content(std::string_view name = {});
    static std::vector<std::string> ListContent(const std::string& folder);
    // From now on Content returns these paths for these names. The files come from a server; some replace installed ones, others
    // are new. Each call discards what earlier calls have set.
    using ByName = std::map<std::string, std::string, std::less<>>;
    static void ReplaceContent(ByName files);
    static void SetContentFolder(std::string folder);
};

// Settings that are kept between runs: texts by key. Flush writes all of them to the disk. If a power failure damages that
// file, the previous version is used.
class Preferences {
 public:
    static bool Has(std::string_view key);
    static std::string Get(std::string_view key, std::string_view otherwise = {});
    static void Set(std::string_view key, std::string_view value);
    static void Remove(std::string_view key);
    static bool Flush();
};

}  // namespace Engine
