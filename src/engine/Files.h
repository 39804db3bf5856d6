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
    // All or nothing, also when the power fails: through a temporary file beside it. False, and a warning, when it cannot be.
    static bool Write(const std::string& path, std::string_view bytes);
    // Writes the file unless there is one; an empty one does not count. Returns what it holds then, so programs that start at
    // once agree on something.
    static std::optional<std::string> WriteFirst(const std::string& path, std::string_view bytes);
    // What has grown longer keeps its last lines, at most so many bytes, behind a line "...".
    static void KeepEnd(const std::string& path, std::size_t bytes);
    static bool Exists(const std::string& path);
    static bool Remove(const std::string& path);
    static bool MakeFolder(const std::string& path);                  // with all above it
    static std::vector<std::string> List(const std::string& folder);  // names, sorted

    // Where the game keeps its files; a path inside it: Data("static.json").
    static std::string Data(std::string_view name = {});
    static void SetDataFolder(std::string folder);  // "": the user's own data folder
    // What the game was shipped with: Content("sounds/tap.ogg"), or what has arrived in its place.
    static std::string Content(std::string_view name = {});
    static std::vector<std::string> ListContent(const std::string& folder);
    // From now on these files stand over the content, by the names that they have there, and those before no longer.
    using ByName = std::map<std::string, std::string, std::less<>>;
    static void LayOverContent(ByName files);
    static void SetContentFolder(std::string folder);
};

// Texts by key that outlive the program. Written as a whole by Flush; what was flushed survives whatever comes next.
class Preferences {
 public:
    static bool Has(std::string_view key);
    static std::string Get(std::string_view key, std::string_view otherwise = {});
    static void Set(std::string_view key, std::string_view value);
    static void Remove(std::string_view key);
    static bool Flush();
};

}  // namespace Engine
