// Packs the sprites: pack SOURCE TARGET. SOURCE holds PNG files, each with a JSON of the same name where it has data. Only what
// changed is read again, so that it can run in every build.

#include <sys/stat.h>

#include <atomic>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>
#include <thread>

#include "base/Json.h"
#include "engine/draw/Pack.h"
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
    Picture picture;  // the kept part
    bool fresh = false, broken = false;
};

PixelRect KeptPart(const Picture& picture) {
    int left = picture.Width(), right = 0, top = picture.Height(), bottom = 0;
    for (int y = 0; y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x)
            if (picture.At(x, y) >> 24 > 1)
                left = std::min(left, x), right = std::max(right, x + 1), top = std::min(top, y), bottom = y + 1;
    return right > left ? PixelRect{left, top, right - left, bottom - top} : PixelRect{0, 0, 1, 1};
}

void Read(Work& work) {
    PackedSprite& sprite = work.sprite;
    Picture whole;
    work.broken = !whole.LoadPng(work.png.string());
    if (work.broken) return;
    sprite.Width = whole.Width(), sprite.Height = whole.Height();
    PixelRect kept = KeptPart(whole);
    sprite.Kept = {kept.x, kept.y, kept.w, kept.h};
    work.picture.Resize(kept.w, kept.h);
    sprite.Opaque = true;
    for (int y = 0; y < kept.h; ++y) {
        std::copy_n(whole.Row(kept.y + y) + kept.x, kept.w, work.picture.Row(y));
        for (int x = 0; x < kept.w; ++x) sprite.Opaque &= work.picture.At(x, y) >> 24 == 255;
    }

    float height = float(sprite.Height);
    sprite.Front = {float(sprite.Width) / 2, height / 2};
    fs::path json = fs::path(work.png).replace_extension(".json");
    if (!fs::exists(json)) return;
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

std::int64_t PixelsOf(const PackedSprite& sprite) { return std::int64_t(sprite.Kept[2]) * sprite.Kept[3]; }

// All sprites below the folder, by id. Whose files are as they were when the index was written need not be read again.
std::vector<Work> FindSprites(const fs::path& source, const PackIndex& index) {
    std::map<std::string, const PackedSprite*> known;
    for (const PackedSprite& sprite : index.Sprites) known[sprite.Id] = &sprite;
    std::vector<Work> works;
    for (auto& entry : fs::recursive_directory_iterator(source)) {
        if (entry.path().extension() != ".png") continue;
        Work& work = works.emplace_back();
        work.png = entry.path();
        std::string id = fs::path(entry.path()).replace_extension().lexically_relative(source).generic_string();
        std::int64_t stamp = StampOf(work.png) * 7 + StampOf(fs::path(work.png).replace_extension(".json"));
        if (auto old = known.find(id); old != known.end() && old->second->Stamp == stamp)
            work.sprite = *old->second;
        else
            work.sprite.Id = id, work.sprite.Stamp = stamp, work.fresh = true;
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

// Everything that is kept moves to the beginning of another file.
void BeginTidyFile(const fs::path& target, std::vector<Work>& works, PackIndex& index) {
    std::ifstream old(target / index.Pixels, std::ios::binary);
    for (int number = 1; fs::exists(target / (index.Pixels = "pixels." + std::to_string(number))); ++number) {
    }
    index.Used = 0;
    for (Work& work : works) {
        if (work.fresh) continue;
        work.picture.Resize(work.sprite.Kept[2], work.sprite.Kept[3]);
        old.seekg(work.sprite.At * 4);
        if (!old.read(reinterpret_cast<char*>(work.picture.Row(0)), PixelsOf(work.sprite) * 4)) Read(work);
    }
}

// Appends the pictures that were read, and lists all sprites in the index.
bool Write(const fs::path& target, std::vector<Work>& works, PackIndex& index) {
    const bool begins = index.Used == 0;
    std::ofstream pixels(target / index.Pixels, std::ios::binary | (begins ? std::ios::trunc : std::ios::in | std::ios::out));
    pixels.seekp(index.Used * 4);
    index.Sprites.clear();
    for (Work& work : works) {
        if (work.broken) continue;
        if (work.picture.Width() > 0) {
            std::int64_t size = PixelsOf(work.sprite), padded = (size + 15) / 16 * 16;
            static const char kPadding[64] = {};
            pixels.write(reinterpret_cast<const char*>(work.picture.Row(0)), size * 4).write(kPadding, (padded - size) * 4);
            work.sprite.At = index.Used;
            index.Used += padded;
        }
        index.Sprites.push_back(std::move(work.sprite));
    }
    return bool(pixels.flush());
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) return std::fprintf(stderr, "pack SOURCE TARGET\n"), 2;
    const fs::path source = arguments[1], target = arguments[2];
    fs::create_directories(target);
    const std::string indexFile = target.string() + PackIndex::kName;
    PackIndex index;
    if (!FromJson(ReadFile(indexFile), index) || index.Version != PackIndex::kVersion || !fs::exists(target / index.Pixels))
        index = {};
    index.Version = PackIndex::kVersion;

    std::vector<Work> works = FindSprites(source, index);
    std::int64_t fresh = 0, kept = 0;
    for (const Work& work : works) work.fresh ? ++fresh : kept += PixelsOf(work.sprite);
    if (fresh == 0 && works.size() == index.Sprites.size() && !index.Pixels.empty()) return 0;
    ReadFresh(works);

    // New pixels go to the end. A running game keeps the file it has opened, also when a tidier one follows.
    if (index.Pixels.empty() || index.Used > 2 * kept + (8 << 20)) BeginTidyFile(target, works, index);
    if (!Write(target, works, index)) return std::fprintf(stderr, "pack: cannot write to %s\n", target.c_str()), 1;
    std::ofstream(indexFile + ".new", std::ios::binary) << ToJson(index);
    fs::rename(indexFile + ".new", indexFile);
    for (auto& entry : fs::directory_iterator(target))
        if (entry.path().filename().string().starts_with("pixels.") && entry.path().filename() != index.Pixels)
            fs::remove(entry.path());
    std::printf("%ld of %zu sprites packed\n", long(fresh), works.size());
    return 0;
}
