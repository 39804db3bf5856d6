#include <httplib.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "FarmContent.h"
#include "PlayedTest.h"
#include "content/Stock.h"
#include "engine/Files.h"
#include "engine/Moments.h"
#include "engine/Options.h"
#include "engine/draw/Picture.h"
#include "engine/draw/Sprite.h"
#include "game/core/Factory.h"
#include "game/core/Global.h"
#include "game/net/Operation.h"
#include "records/requests/Production.h"
#include "web/WebServer.h"

namespace {

namespace fs = std::filesystem;

constexpr std::string_view kSong = "music";

// A server with a carousel that the game doesn't have. Its files come from another web server, which sometimes fails or sends
// damaged ones.
struct ArrivalTest : PlayedTest {
    const std::string made = folder.Path + "/made", published = folder.Path + "/published";
    httplib::Server fileServer;
    std::thread thread;
    std::atomic<int> requests = 0, failed = 0, damaged = 0, songs = 0;  // of the file server
    bool isFaulty = true;  // whether the file server fails sometimes and damages files

    ArrivalTest() { Patience = 10; }
    ~ArrivalTest() override {
        fileServer.stop();
        if (thread.joinable()) thread.join();
        Files::ReplaceContent({});
    }

    void Draw(const std::string& id, int size, std::uint32_t seed) {
        Picture picture(size, size);
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x) picture.Row(y)[x] = 0xff000000u | (seed = seed * 1664525u + 1013904223u) >> 8;
        fs::create_directories(fs::path(made + "/png/" + id).parent_path());
        ASSERT_TRUE(picture.SavePng(made + "/png/" + id + ".png"));
    }
    void Write(const std::string& name, std::string_view text) {
        fs::create_directories(fs::path(made + "/content/" + name).parent_path());
        std::ofstream(made + "/content/" + name) << text;
    }
    std::shared_ptr<const Stock> Publish() {
        EXPECT_EQ(std::system((BuildFolder("/pack ") + made + "/png " + made + "/sprites > /dev/null").c_str()), 0);
        auto stock = std::make_shared<const Stock>(made + "/content");
        stock->WriteTo(published);
        return stock;
    }
    void OpenFileServer() {
        fileServer.Get(".*", [this](const httplib::Request& request, httplib::Response& response) {
            const int number = ++requests;
            const auto bytes = Files::Read(published + request.path);
            if (!bytes) return void(response.status = 404);
            response.set_content(*bytes, "application/octet-stream");
            if (!isFaulty) return;
            if (number == 4 || number == 6) {
                ++failed, response.status = 503;
            } else if (number == 3 || (response.body == kSong && damaged < 2)) {
                ++damaged, response.body.assign(response.body.size(), 'x');
            } else if (response.body == kSong) {
                ++songs;
            }
        });
        const int port = fileServer.bind_to_any_port("127.0.0.1");
        thread = std::thread([this] { fileServer.listen_after_bind(); });
        Files::Write(Files::Data("ProjectData.json"),
                     R"({"SKey": "test", "_baseCDNServerAddress": "http://127.0.0.1:)" + std::to_string(port) + R"("})");
    }
    void Serve(std::shared_ptr<const Stock> stock) {
        web = std::make_unique<WebServer>(*server, WebOptions{.Content = std::move(stock)});
        Options::Current().Server = "127.0.0.1:" + std::to_string(web->Port());
    }
};

}  // namespace

TEST_F(ArrivalTest, NewContentOfTheServerIsDownloaded) {
    Draw("map/carousel", 400, 1);
    Draw("icons/cheesecake", 30, 1);
    Write("animations/carousel.json",
          R"({"parts": {"wheel": {"sprite": "map/carousel"}}, "animations": {"idle": {"length": 1}}})");
    for (const char* name : {"carousel", "organ", "swing"}) Write("sounds/" + std::string(name) + ".ogg", kSong);
    Write("templates/gui_icon_carousel.xml", R"(<Image sprite="map/carousel"/>)");
    OpenServer();
    const auto stock = Publish();
    Serve(stock);
    OpenFileServer();
    EXPECT_FALSE(Sprites::Has("map/carousel"));
    EnterFarm();
    EXPECT_EQ(failed, 2);
    EXPECT_EQ(damaged, 2) << "a picture and a sound";
    EXPECT_EQ(songs, 1) << "files with the same content are downloaded once";
    EXPECT_EQ(Sprites::Get("map/carousel").Size(), (Vec2{400, 400}));
    EXPECT_TRUE(Sprites::Has("shop/carousel"));
    EXPECT_EQ(Sprites::Get("icons/cheesecake").Size(), (Vec2{30, 30})) << "it replaces the game's own picture";
    for (const char* name : {"carousel", "organ", "swing"}) EXPECT_EQ(Objects::Factory::Instance().GetSound(name), name);
    EXPECT_TRUE(Objects::Factory::Instance().GetSeasonGuiIcon("gui_icon_carousel"));

    // The next starts download nothing, unless a file is damaged on the disk.
    int before = requests;
    Reopen();
    Until("farm");
    EXPECT_EQ(requests, before);
    const auto sound = [] { return Files::Content("sounds/carousel.ogg"); };
    fs::resize_file(sound(), 2);
    Reopen();
    Until("farm");
    EXPECT_EQ(requests, before + 2) << "the list and the sound";
    EXPECT_EQ(Files::Read(sound()), "music");

    // On a server that offers no content, the game uses its own files again. The downloads stay on the disk.
    before = requests;
    Reopen([&] { Serve(nullptr); });
    Until("farm");
    EXPECT_FALSE(Files::Exists(sound()));
    EXPECT_NE(Sprites::Get("icons/cheesecake").Size(), (Vec2{30, 30}));
    Reopen([&] { Serve(stock); });
    Until("farm");
    EXPECT_EQ(Sprites::Get("icons/cheesecake").Size(), (Vec2{30, 30}));
    EXPECT_EQ(requests, before);

    // Files that the server no longer lists are deleted. Content that is older than the game doesn't replace the game's own.
    before = requests;
    const std::size_t files = Files::List(Files::Data("arrived")).size();
    fs::remove_all(made + "/content/sounds");
    Draw("map/carousel", 300, 2);
    Publish();
    for (const char* part : {"/sprites", "/content"})
        for (const auto& file : fs::recursive_directory_iterator(made + part))
            fs::last_write_time(file, fs::last_write_time(file) - std::chrono::years(1));
    const auto next = Publish();
    Reopen([&] { Serve(next); });
    Until("farm");
    EXPECT_GT(requests, before);
    EXPECT_EQ(Sprites::Get("map/carousel").Size(), (Vec2{300, 300}));
    EXPECT_NE(Sprites::Get("icons/cheesecake").Size(), (Vec2{30, 30}));
    EXPECT_EQ(Files::List(Files::Data("arrived")).size(), files - 2);
}

// The server's list has paths outside the folder, invalid checksums and impossible sizes.
TEST_F(ArrivalTest, AListWithInvalidEntriesDoesNoHarm) {
    const std::string sum(64, 'a');
    Catalogue lies;
    lies.Game = std::string(1000, 'x');
    lies.Things = {{"templates/../../lie.xml", sum, 5},
                   {"sounds/lie.ogg", "../../lie", 5},
                   {"sounds/less.ogg", sum, -5},
                   {"sounds/much.ogg", sum, std::numeric_limits<std::int64_t>::max()},
                   {"sprites/map/missing", std::string(64, 'b'), 5},
                   {"sprites/", std::string(64, 'c'), 5},
                   {"", "", 0}};
    for (char letter = 'd'; letter < 'g'; ++letter)
        for (int i = 0; i < 10; ++i)
            lies.Things.push_back({"sounds/large.ogg", std::string(63, letter) + char('0' + i), 32 << 20});
    const auto stock = std::make_shared<Stock>(made + "/content");
    stock->Offered = {lies.Name(), std::numeric_limits<std::int64_t>::max()};
    fs::create_directories(published);
    std::ofstream(published + "/" + lies.Name(), std::ios::binary) << lies.Packed();
    isFaulty = false;
    OpenServer();
    Serve(stock);
    OpenFileServer();
    EnterFarm();
    for (const std::string& name : Files::List(Files::Data("arrived")))
        EXPECT_TRUE(name == "list.json" || name == lies.Name()) << name;
    EXPECT_EQ(Objects::Factory::Instance().GetSound("lie"), "");
}

TEST_F(ArrivalTest, ContentThatArrivesLateIsInTheShopAfterTheNextLogin) {
    FarmContent content{{.Level = 9}};
    content.Change("buildDatas", R"({"id": "flower_bed",)", R"({"id": "wigwam", "group": "decor"}, {"id": "flower_bed",)");
    isFaulty = false;
    Draw("map/wigwam", 40, 1);
    OpenServer(0, content.Path);
    Serve(Publish());
    fs::rename(published, published + ".later");
    fs::create_directory(published);
    const auto isInShop = [] { return std::ranges::count(Global::Instance()->AllDecorBuildIDs(), "wigwam") > 0; };
    OpenFileServer();
    EnterFarm();
    EXPECT_FALSE(isInShop());

    fs::remove(published);
    fs::rename(published + ".later", published);
    SendOperation(Requests::SlotsCollect{.Sid = -1});  // an unexpected refusal restarts the game
    Tap("ButtonOk");
    Until("the farm again", [&] { return !Session::NeedsReset() && Moments::WasReached("farm"); });
    EXPECT_TRUE(isInShop());
}
