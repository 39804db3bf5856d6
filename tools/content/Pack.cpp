// pack SOURCE TARGET: packs the sprites into one file. SOURCE has PNG files, and JSON files of the same names with their data.
// Every build runs this program, so it reads only changed files again. For objects on the map, it also adds a picture for the
// cards in windows, "shop/KIND": shop/KIND.png if there is such a file, or else one made from map/KIND.png.

#include <sys/stat.h>
#include <zstd.h>

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <thread>

#include "ShopPicture.h"
#include "base/Json.h"
#include "content/Pack.h"
#include "engine/draw/Picture.h"

namespace fs = std::filesystem;

namespace {

struct SpriteFile {
    std::vector<float> Front, Border;
    RawJson Outline;  // a polygon or a list of them
    friend void Describe(auto& f, SpriteFile& s) { f("front", s.Front)("border", s.Border)("outline", s.Outline); }
};

using Polygon = std::vector<std::vector<float>>;

std::string ReadFile(const fs::path& path) {
    std::ifstream in(path, std::ios::binary);
    std::ostringstream text;
    text << in.rdbuf();
    return text.str();
}

std::int64_t StampOf(const fs::path& path) {
    struct stat state;
    if (stat(path.c_str(), &state) != 0) return 0;
    return (state.st_mtim.tv_sec * 1000003 + state.st_mtim.tv_nsec) * 31 + state.st_size;
}

struct Work {
    fs::path png;
    PackedSprite sprite;
    std::string_view strips;  // points into the old pack, or to `own`
    std::string own;
    bool fresh = false, broken = false, forCards = false;
};

PixelRect KeptPart(const Picture& picture) {
    int left = picture.Width(), right = 0, top = picture.Height(), bottom = 0;
    for (int y = 0; y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x)
            if (picture.At(x, y) >> 24 > 1)
                left = std::min(left, x), right = std::max(right, x + 1), top = std::min(top, y), bottom = y + 1;
    return right > left ? PixelRect{left, top, right - left, bottom - top} : PixelRect{0, 0, 1, 1};
}

// Compresses each strip separately, so that it can be decompressed alone.
std::string Packed(Pixels pixels) {
    constexpr int kLevel = 6;  // higher ones take several times as long and save 3 %
    std::string packed;
    const int rows = StripRows(pixels.width);
    for (int y = 0; y < pixels.height; y += rows) {
        const std::size_t bytes = std::size_t(std::min(rows, pixels.height - y)) * std::size_t(pixels.width) * 4,
                          used = packed.size();
        packed.resize(used + ZSTD_compressBound(bytes));
        packed.resize(used + ZSTD_compress(packed.data() + used, packed.size() - used, pixels.Row(y), bytes, kLevel));
    }
    return packed;
}

// Reads the JSON file beside the picture.
void ReadData(Work& work) {
    PackedSprite& sprite = work.sprite;
    float height = float(sprite.Height);
    sprite.Front = {float(sprite.Width) / 2, height / 2};
    fs::path json = fs::path(work.png).replace_extension(".json");
    if (work.forCards || !fs::exists(json)) return;
    SpriteFile file;
    std::string error;
    if (!FromJson(ReadFile(json), file, &error)) std::fprintf(stderr, "%s: %s\n", json.c_str(), error.c_str());
    if (file.Front.size() == 2) sprite.Front = {file.Front[0], height - file.Front[1]};
    if (file.Border.size() == 4) sprite.Border = file.Border;
    std::vector<Polygon> polygons(1);
    if (!file.Outline.Text.empty() && !FromJson(file.Outline.Text, polygons, &error) &&
        !FromJson(file.Outline.Text, polygons[0], &error))
        std::fprintf(stderr, "%s: outline: %s\n", json.c_str(), error.c_str());
    for (const Polygon& polygon : polygons) {
        std::vector<float> path;
        for (auto& point : polygon)
            if (point.size() == 2)
                path.push_back(point[0] - sprite.Front[0]), path.push_back(height - point[1] - sprite.Front[1]);
        if (path.size() >= 6) sprite.Outline.push_back(std::move(path));
    }
}

void Read(Work& work) {
    PackedSprite& sprite = work.sprite;
    Picture whole;
    work.broken = !whole.LoadPng(work.png.string());
    if (work.broken) return;
    if (work.forCards) whole = ShopPicture(whole);
    sprite.Width = whole.Width(), sprite.Height = whole.Height();
    PixelRect kept = KeptPart(whole);
    sprite.Kept = {kept.x, kept.y, kept.w, kept.h};
    Picture picture(kept.w, kept.h);
    sprite.Opaque = true;
    for (int y = 0; y < kept.h; ++y) {
        std::copy_n(whole.Row(kept.y + y) + kept.x, kept.w, picture.Row(y));
        for (int x = 0; x < kept.w; ++x) sprite.Opaque &= picture.At(x, y) >> 24 == 255;
    }
    work.strips = work.own = Packed(picture);
    ReadData(work);
    work.broken = !CanBeDrawn(sprite);
    if (work.broken)
        std::fprintf(stderr, "%s cannot be drawn: it is too large, or its border is wider than the picture\n", work.png.c_str());
    sprite.Sum = SumOf(sprite, {reinterpret_cast<const char*>(picture.Row(0)), std::size_t(kept.w) * std::size_t(kept.h) * 4});
}

// All sprites below the folder, sorted by ID. Those whose files haven't changed since the pack was written are taken from it.
std::vector<Work> FindSprites(const fs::path& source, const Pack* pack) {
    std::map<std::string, const PackedSprite*> known;
    if (pack)
        for (const PackedSprite& sprite : pack->Index.Sprites) known[sprite.Id] = &sprite;
    std::vector<Work> works;
    const auto add = [&](const fs::path& png, const std::string& id) {
        Work& work = works.emplace_back();
        work.png = png;
        work.forCards = id.starts_with("shop/");
        std::int64_t stamp = StampOf(work.png) * 7 + StampOf(fs::path(work.png).replace_extension(".json"));
        if (auto old = known.find(id); old != known.end() && old->second->Stamp == stamp)
            work.sprite = *old->second, work.strips = pack->StripsOf(work.sprite);
        else
            work.sprite.Id = id, work.sprite.Stamp = stamp, work.fresh = true;
    };
    for (auto& entry : fs::recursive_directory_iterator(source)) {
        if (entry.path().extension() != ".png") continue;
        const std::string id = fs::path(entry.path()).replace_extension().lexically_relative(source).generic_string();
        add(entry.path(), id);
        const std::string kind = id.starts_with("map/") ? id.substr(4) : "";  // a name with a dot is a part or a skin
        if (!kind.empty() && kind.find('.') == std::string::npos && !fs::exists(source / "shop" / (kind + ".png")))
            add(entry.path(), "shop/" + kind);
    }
    std::sort(works.begin(), works.end(), [](const Work& a, const Work& b) { return a.sprite.Id < b.sprite.Id; });
    return works;
}

void ReadFresh(std::vector<Work>& works) {
    std::atomic<std::size_t> next = 0;
    std::vector<std::thread> readers;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        readers.emplace_back([&] {
            for (std::size_t at; (at = next++) < works.size();)
                if (works[at].fresh) Read(works[at]);
        });
    for (std::thread& reader : readers) reader.join();
}

// Writes a new file and renames it, so that a running game keeps the pack that it has opened.
bool Write(const std::string& file, std::vector<Work>& works) {
    PackIndex index{.Version = PackIndex::kVersion};
    std::int64_t used = 0;
    for (Work& work : works) {
        work.sprite.At = std::exchange(used, used + std::int64_t(work.strips.size()));
        work.sprite.Size = std::int64_t(work.strips.size());
        index.Sprites.push_back(work.sprite);
    }
    std::ofstream pack(file + ".new", std::ios::binary);
    pack << Pack::Head(index);
    for (const Work& work : works) pack << work.strips;
    pack.close();
    return pack && std::rename((file + ".new").c_str(), file.c_str()) == 0;
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) return std::fprintf(stderr, "pack SOURCE TARGET\n"), 2;
    const fs::path source = arguments[1];
    const std::string target = arguments[2];
    fs::create_directories(target);
    const auto before = Pack::Open(target + Pack::kName);

    std::vector<Work> works = FindSprites(source, before.get());
    const auto fresh = std::count_if(works.begin(), works.end(), [](const Work& work) { return work.fresh; });
    if (before && fresh == 0 && works.size() == before->Index.Sprites.size()) return 0;
    ReadFresh(works);
    std::erase_if(works, [](const Work& work) { return work.broken; });
    if (!Write(target + Pack::kName, works)) return std::fprintf(stderr, "pack: cannot write to %s\n", target.c_str()), 1;
    std::printf("%ld of %zu sprites packed\n", long(fresh), works.size());
    return 0;
}
