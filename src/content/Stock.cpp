#include "content/Stock.h"

#include <sys/stat.h>
#include <zstd.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "base/CryptoUtils.h"
#include "base/Json.h"
#include "base/Paths.h"

namespace {

namespace fs = std::filesystem;

constexpr std::size_t kLargestList = 32 << 20;
constexpr int kVersion = PackIndex::kVersion;  // version of all downloads, because sprites are downloaded as packs

struct Folder {
    std::string_view name, ending;
};
constexpr Folder kFolders[] = {
    {"animations/", ".json"}, {"map/", ".json"}, {"sounds/", ".ogg"}, {"templates/", ".xml"}, {"templates/map/", ".xml"},
};

std::string PackBeside(std::string content) {
    while (content.ends_with('/')) content.pop_back();
    const std::string beside = fs::path(content).parent_path().string() + "/sprites" + Pack::kName;
    return fs::exists(beside) ? beside : BuildFolder("/sprites") + Pack::kName;
}

std::int64_t ChangedAt(const std::string& path) {
    struct stat about{};
    return stat(path.c_str(), &about) == 0 ? about.st_mtim.tv_sec : 0;
}

// Calls `visit` with the name of each file that can be downloaded, relative to the content folder.
void ForEachFile(const std::string& content, auto visit) {
    for (const auto& [folder, ending] : kFolders) {
        std::error_code none;
        std::vector<std::string> names;
        for (const auto& entry : fs::directory_iterator(content + "/" + std::string(folder), none))
            if (entry.path().extension() == ending) names.push_back(std::string(folder) + entry.path().filename().string());
        std::ranges::sort(names);
        for (std::string& name : names) visit(std::move(name));
    }
}

// Calls `visit` with each Thing and the two parts of its file: bytes that are valid only during the call, and strips of the
// pack.
void ForEachThing(const std::string& content, const Pack* sprites, auto visit) {
    ForEachFile(content, [&](std::string name) {
        const MappedFile file(content + "/" + name);
        visit(Thing{std::move(name), CryptoUtils::GetSHA256Hash(file.Bytes), std::int64_t(file.Bytes.size())}, file.Bytes,
              std::string_view());
    });
    if (!sprites) return;
    for (const PackedSprite& sprite : sprites->Index.Sprites) {
        PackIndex alone{.Version = PackIndex::kVersion, .Sprites = {sprite}};
        alone.Sprites[0].At = alone.Sprites[0].Stamp = 0;
        const std::string head = Pack::Head(alone);
        const std::string_view strips = sprites->StripsOf(sprite);
        visit(Thing{"sprites/" + sprite.Id, sprite.Sum, std::int64_t(head.size() + strips.size())}, head, strips);
    }
}

std::string GameSum() { return CryptoUtils::GetSHA256Hash(MappedFile(BuildFolder("/plowmere")).Bytes); }

}  // namespace

std::string Catalogue::Packed() const {
    const std::string text = ToJson(*this);
    std::string packed(ZSTD_compressBound(text.size()), '\0');
    packed.resize(ZSTD_compress(packed.data(), packed.size(), text.data(), text.size(), 9));
    return packed;
}

bool Catalogue::Unpack(std::string_view bytes, std::string_view name) {
    const unsigned long long size = ZSTD_getFrameContentSize(bytes.data(), bytes.size());
    if (size > kLargestList) return false;  // also if the size is unknown: ZSTD then returns a huge number
    std::string text(std::size_t(size), '\0');
    return ZSTD_decompress(text.data(), text.size(), bytes.data(), bytes.size()) == size &&
           CryptoUtils::GetSHA256Hash(text) == name && FromJson(text, *this);
}

std::string Catalogue::Name() const { return CryptoUtils::GetSHA256Hash(ToJson(*this)); }

Offer Offer::Read(const std::string& text) {
    int version = 0;
    Offer offer;
    std::istringstream(text) >> version >> offer.List >> offer.Changed;
    return version == kVersion ? offer : Offer();
}
std::string Offer::Text() const { return std::to_string(kVersion) + " " + List + " " + std::to_string(Changed); }

Catalogue Catalogue::Of(const std::string& content) {
    Catalogue list{.Game = GameSum()};
    ForEachThing(content, Pack::Open(PackBeside(content)).get(),
                 [&](Thing thing, auto...) { list.Things.push_back(std::move(thing)); });
    return list;
}

Stock::Stock(const std::string& content) : _sprites(Pack::Open(PackBeside(content))) {
    List.Game = GameSum();
    ForEachThing(content, _sprites.get(), [this](Thing thing, std::string_view own, std::string_view strips) {
        _files[thing.File()] = {std::string(own), strips};
        List.Things.push_back(std::move(thing));
    });
    Offered = {List.Name(), ChangedIn(content)};
    _files[Offered.List] = {List.Packed(), {}};
}

std::vector<std::string_view> Stock::Find(std::string_view name) const {
    const auto found = _files.find(name);
    if (found == _files.end()) return {};
    return {found->second.own, found->second.strips};
}

void Stock::WriteTo(const std::string& folder) const {
    fs::create_directories(folder);
    for (const auto& [name, file] : _files) {
        const std::string path = folder + "/" + name, part = path + ".part";
        if (fs::exists(path)) continue;
        std::ofstream out(part, std::ios::binary);
        out << file.own << file.strips;
        out.close();
        if (!out) throw std::runtime_error("cannot write to " + folder);
        fs::rename(part, path);
    }
}

bool Stock::CanBeDownloaded(std::string_view name) {
    if (name.starts_with("sprites/")) return true;
    return std::ranges::any_of(kFolders, [name](const Folder& folder) {
        return name.starts_with(folder.name) && name.ends_with(folder.ending) && name.find('/', folder.name.size()) == name.npos;
    });
}

std::int64_t Stock::ChangedIn(const std::string& content) {
    std::int64_t youngest = ChangedAt(PackBeside(content));
    ForEachFile(content, [&](const std::string& name) { youngest = std::max(youngest, ChangedAt(content + "/" + name)); });
    return youngest;
}
