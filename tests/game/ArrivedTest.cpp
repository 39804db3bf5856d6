#include <fstream>
#include <random>

#include "FarmTest.h"
#include "base/Json.h"
#include "content/Pack.h"
#include "engine/Files.h"
#include "engine/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Templates.h"
#include "game/map/MapKind.h"

namespace {

int Setting(const char* name, int usual) {
    const char* told = std::getenv(name);
    return told ? std::atoi(told) : usual;
}

// Files that a server has sent may be damaged or hostile. Each round changes one at random: extreme numbers, parts removed
// or doubled, wrong characters. SEED=7 ROUNDS=5000 tries more of them, best with the asan build.
struct ArrivedTest : FarmTest {
    std::mt19937 dice{unsigned(Setting("SEED", 1))};
    const int rounds = Setting("ROUNDS", 40);

    ~ArrivedTest() override {
        Files::ReplaceContent({});
        Templates::Clear();
        expectedFaults = LoggedFaults() - before;
    }

    std::size_t Below(std::size_t count) { return count ? dice() % count : 0; }

    std::string Spoilt(std::string text) {
        constexpr const char* kNumbers[] = {"0", "-1", "1", "1e30", "-1e30", "1e-30", "2147483648", "65536", "-0.5", "1e300"};
        for (std::size_t times = 1 + Below(3); times > 0 && !text.empty(); --times) {
            const std::size_t at = Below(text.size()), count = Below(std::min<std::size_t>(text.size() - at, 40));
            switch (Below(8)) {
                case 0: text.erase(at, count); break;
                case 1: text.insert(Below(text.size()), text.substr(at, count)); break;
                case 2: text[at] = char(dice()); break;
                default: {
                    const std::size_t begin = text.find_first_of("0123456789", at);
                    if (begin == text.npos) break;
                    const std::size_t end = std::min(text.find_first_not_of("0123456789.", begin), text.size());
                    text.replace(begin, end - begin, kNumbers[Below(std::size(kNumbers))]);
                }
            }
        }
        return text;
    }

    const int before = LoggedFaults();
};

}  // namespace

TEST_F(ArrivedTest, TheFarmOpensWhateverAServerSentForIt) {
    const std::vector<std::string> kinds = {"ad_theater", "sprinkle", "delivery"};
    std::int64_t x = 45;
    for (const std::string& kind : kinds) Add(kind, x += 2, -20);
    const auto pack = Pack::Open(BuildFolder("/sprites") + Pack::kName);
    const std::string file = folder.Path + "/arrived";
    for (int round = 0; round < rounds; ++round) {
        const std::string kind = kinds[Below(kinds.size())];
        const std::string names[] = {"animations/" + kind + ".json", "templates/map/" + kind + ".xml", "map/valley.json",
                                     "sprites/"};
        const std::string& name = names[Below(std::size(names))];
        Files::ReplaceContent({});
        if (name != "sprites/") {
            Files::Write(file, Spoilt(Files::Read(Files::Content(name)).value_or("")));
            Files::ReplaceContent({{name, file}});
        } else {
            PackIndex alone{.Version = PackIndex::kVersion};
            for (const PackedSprite& sprite : pack->Index.Sprites)
                if (sprite.Id.starts_with("map/" + kind)) alone.Sprites = {sprite};
            const std::string_view strips = pack->StripsOf(alone.Sprites[0]);
            alone.Sprites[0].At = 0;
            const std::string text = Spoilt(ToJson(alone));
            const std::uint64_t length = text.size();
            std::ofstream out(file, std::ios::binary);
            out.write(reinterpret_cast<const char*>(&length), sizeof length) << text << strips;
            out.close();
            Sprites::OpenPack(file);
        }
        Open();
        play.Frames(20);
        for (const auto& build : player.Builds)
            if (const auto* known = MapKind::Find(build->Type)) MapKind::OutlineOf(known->Picture);
        if (name == "sprites/") Sprites::Open(BuildFolder("/sprites"));
    }
}

TEST_F(ArrivedTest, TheSizeOfTheLandIsLimited) {
    const std::string file = folder.Path + "/arrived";
    for (const char* picture : {R"("width": 112, "height": 112, "page": 0)", R"("width": 112, "height": 112, "cellPixels": -1)",
                                R"("width": 1e30, "height": 112)"}) {
        Files::Write(file, R"({"picture": {)" + std::string(picture) + "}}");
        Files::ReplaceContent({{"map/valley.json", file}});
        Open();
        EXPECT_TRUE(Logged("map/valley.json: the size of the picture")) << picture;
        log.clear();
    }
}

TEST_F(ArrivedTest, AWindowIsMadeOfWhateverAServerSentForIt) {
    Templates::Open(Files::Content("templates"));
    const std::vector<std::string> files = Files::List(Files::Content("templates"));
    Object* const canvas = &Canvas::Make("Canvas").Host();
    for (int round = 0; round < rounds; ++round) {
        const std::string& file = files[Below(files.size())];
        if (!file.ends_with(".xml")) continue;
        const std::string text = Files::Read(Files::Content("templates/" + file)).value_or("");
        Templates::AddText(file, Spoilt(text));
        const std::vector<std::string> names = Templates::Names();
        const std::string own = file.substr(0, file.find('.'));
        Object* const made = Templates::Make(Templates::Has(own) ? own : names[Below(names.size())], canvas);
        play.Frames(2);
        if (made) made->Destroy();
        Templates::AddText(file, text);
    }
}
