// Downloads the server's content that this game lacks or has in an older version, and uses it in place of the game's own files.
// The downloads are in "arrived" among the player's files, each named by its checksum. list.json names the files that belong
// together, so the last complete state survives when the game ends during a download.
#include <algorithm>
#include <filesystem>
#include <list>
#include <map>
#include <set>

#include "base/Json.h"
#include "base/Log.h"
#include "base/Paths.h"
#include "base/StringUtils.h"
#include "content/Stock.h"
#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/Http.h"
#include "engine/Time.h"
#include "engine/ui/Templates.h"
#include "game/core/Background.h"
#include "game/core/DebugX.h"
#include "game/core/Factory.h"
#include "game/core/Global.h"
#include "game/core/Parcel.h"
#include "game/core/ProjectData.h"

namespace Objects {

namespace {

constexpr std::int64_t kLargestFile = 32 << 20;  // bytes
constexpr std::int64_t kMostAtOnce = 512 << 20;  // bytes; the whole game is much smaller
constexpr std::int64_t kOwnRoom = 16 << 20;      // bytes of the disk that stay free for the player's farm and settings
constexpr std::size_t kTogether = 4;             // files downloaded at the same time
constexpr double kReportEvery = 0.2;             // seconds
constexpr int kVainAttempts = 3;                 // attempts without a byte, until the game starts with what it has
// The texts for a player whose game starts without some files.
constexpr const char *kNoRoom = "loading.NoRoom", *kLess = "loading.DlResLess";
constexpr std::string_view kSprites = "sprites/", kTemplates = "templates/";

struct Arrived {
    std::string Offer;           // the server's list if all of its files are here; empty: some are missing
    std::int64_t Installed = 0;  // the last change of the content that came with the game
    std::vector<Thing> Things;

    friend void Describe(auto& f, Arrived& a) { f("offer", a.Offer)("installed", a.Installed)("things", a.Things); }
};

bool IsHere(const Thing& thing) {
    std::error_code none;
    return std::filesystem::file_size(ArrivedPath(thing.Sum), none) == std::uintmax_t(thing.Size);
}

// Checksums are used as names of files, so anything else is refused.
bool IsSum(std::string_view text) { return text.size() == 64 && text.find_first_not_of("0123456789abcdef") == text.npos; }

// A window's template fits only the code that fills it. A new one may also contain parts of existing windows. The icons and
// colours of the seasons fit any code.
bool IsWindow(std::string_view name) {
    return name.starts_with(kTemplates) && !name.starts_with("templates/map/") && !name.starts_with("templates/gui_icon_") &&
           name != "templates/themes.xml";
}

std::vector<Thing> Wanted(const Catalogue& offered, const Catalogue& own, bool isYounger) {
    std::map<std::string_view, std::string_view> sums;
    for (const Thing& thing : own.Things) sums[thing.Name] = thing.Sum;
    std::vector<Thing> wanted;
    const bool isSameCode = offered.Game == own.Game;
    for (const Thing& thing : offered.Things) {
        const auto has = sums.find(thing.Name);
        const bool isBetter = has == sums.end() || (has->second != thing.Sum && isYounger);
        if (isBetter && (isSameCode || !IsWindow(thing.Name)) && Stock::CanBeDownloaded(thing.Name) && IsSum(thing.Sum) &&
            thing.Size > 0 && thing.Size <= kLargestFile)
            wanted.push_back(thing);
    }
    return wanted;
}

// The order of the downloads: icons, cards of the shop, buildings, windows, all others.
int GroupOf(const Thing& thing) {
    constexpr std::pair<std::string_view, int> kGroups[] = {
        {"sprites/icons/", 0}, {"sprites/shop/", 1}, {"sprites/map/", 2},     {"animations/", 2},
        {"templates/map/", 2}, {"templates/", 3},    {"sprites/seasons/", 3}, {"sprites/ui/", 3},
    };
    for (const auto& [begin, group] : kGroups)
        if (thing.Name.starts_with(begin)) return group;
    return 4;
}

// Downloads these files. When one fails it goes on with the others, unless the server no longer answers.
Routine Fetch(const std::vector<Thing>& missing, const std::string& address,
              const std::function<void(const Factory::AssetCatalogProgress&)>& progress, Factory::AssetCatalogResult& result) {
    Files::MakeFolder(Files::Data("arrived"));
    using Outcome = Parcel::Outcome;
    Parcel::Pace pace;
    std::list<Parcel> parcels;
    std::size_t next = 0, silent = 0;
    std::int64_t done = 0, told = 0;
    double toldAt = 0;
    const double began = Time::RealNow();
    const auto mayGoOn = [&] { return next < missing.size() && silent < kTogether && !result.Lacks; };
    while (!parcels.empty() || mayGoOn()) {
        while (parcels.size() < kTogether && mayGoOn()) parcels.emplace_back(missing[next++], address, pace);
        co_await NextFrame();
        std::int64_t now = done;
        for (auto parcel = parcels.begin(); parcel != parcels.end();) {
            const Outcome outcome = parcel->Step();
            if (outcome == Outcome::OnItsWay) {
                now += (parcel++)->Downloaded();
                continue;
            }
            result.Downloaded += parcel->Gained();
            if (outcome == Outcome::Kept) done += parcel->Size(), now += parcel->Size(), silent = 0;
            if (outcome == Outcome::NoRoom) result.Lacks = kNoRoom;
            if (outcome == Outcome::NoAnswer) {
                ++silent;
                result.Error = true;
                result.ErrorMsg += parcel->Name() + " did not arrive\r\n";
            }
            if (outcome == Outcome::Damaged || outcome == Outcome::Missing)
                LogLine(LogLevel::Warning, "The server's " + parcel->Name() + " is missing or doesn't match its list");
            parcel = parcels.erase(parcel);
        }
        const double seconds = Time::RealNow() - began;
        if (now <= 0 || now == told || seconds < toldAt + kReportEvery) continue;
        told = now, toldAt = seconds;
        if (progress)
            Guarded("LoadAssetCatalog",
                    [&] { progress({.Size = result.Size, .Downloaded = now, .Speed = float(double(now) / seconds)}); });
    }
    result.DownloadTime = Time::RealNow() - began;
}

// Puts these downloaded files in place of the installed ones. The files of the last call are no longer used, except for pictures
// and templates that aren't among the installed ones: these stay until the game ends.
void UseDownloads(const std::vector<Thing>& things) {
    static std::string inUse;  // the folder and the files of the last call; empty: there are none
    const std::string before = std::exchange(inUse, things.empty() ? "" : ArrivedPath(ToJson(things)));
    if (inUse == before) return;
    Global::Instance()->Static = nullptr;  // it was adapted to missing pictures, which may be here now
    if (!before.empty()) {
        Files::ReplaceContent({});
        Sprites::Open(BuildFolder("/sprites"));
        Templates::Open(Files::Content("templates"));
    }
    Files::ByName files;
    for (const Thing& thing : things) {
        const std::string path = ArrivedPath(thing.Sum);
        if (thing.Name.starts_with(kSprites)) {
            if (Sprites::OpenPack(path)) continue;
            LogLine(LogLevel::Warning, thing.Name + " cannot be read");
            Files::Remove(path);  // the next login downloads it again
        } else {
            files[thing.Name] = path;
            if (thing.Name.starts_with(kTemplates) && !thing.Name.starts_with("templates/map/"))
                Templates::AddText(thing.Name.substr(kTemplates.size()), Files::Read(path).value_or(""));
        }
    }
    Files::ReplaceContent(std::move(files));
}

void ClearAway(const std::vector<Thing>& things) {
    std::set<std::string, std::less<>> needed = {"list.json"};
    for (const Thing& thing : things) needed.insert(thing.Sum);
    for (const std::string& name : Files::List(ArrivedPath("")))
        if (!needed.contains(name)) Files::Remove(ArrivedPath(name));
}

std::string ContentAddress() {
    const std::string own = ProjectData::Instance().CDNServerAddress();
    const Global& global = *Global::Instance();
    if (own.empty()) return global.ServerProtocol() + "://" + global.AddressWithPort() + "/content/";
    return (own.find("://") == own.npos ? "https://" : "") + own + "/";
}

// Finds out which files of the offer this game needs, and downloads them.
Routine Supply(const Offer& offer, const std::function<void(const Factory::AssetCatalogProgress&)>& progress, Arrived& arrived,
               Factory::AssetCatalogResult& result) {
    const auto own = InBackground([content = Files::Content()] { return Catalogue::Of(content); });
    co_await Done(own);
    if (own->Value.Name() == offer.List) {
        arrived.Things.clear();
        co_return;
    }

    Owner owner;
    const std::string address = ContentAddress();
    Catalogue offered;
    if (const std::string list = ArrivedPath(offer.List); !offered.Unpack(Files::Read(list).value_or(""), offer.List)) {
        const auto call = Http::Send(owner, {.Url = address + offer.List, .IdleTimeout = Parcel::kSilence, .Most = kLargestFile});
        co_await Done(call);
        if (!offered.Unpack(call->Answer.Body, offer.List)) {
            result.ErrorMsg = "The list of the content did not arrive from " + address + ": " + call->Answer.Error;
            result.Error = call->Answer.Status != 404;  // where there is no list, another attempt is useless
            if (!result.Error) result.Lacks = kLess;
            co_return;
        }
        Files::Write(list, call->Answer.Body);  // kept until all files are here
    }
    arrived.Things = Wanted(offered, own->Value, offer.Changed >= arrived.Installed);
    std::vector<Thing> missing;
    std::set<std::string_view> coming;  // files with the same contents are downloaded once
    std::ranges::copy_if(arrived.Things, std::back_inserter(missing),
                         [&](const Thing& thing) { return !IsHere(thing) && coming.insert(thing.Sum).second; });
    std::ranges::stable_sort(missing, {}, GroupOf);
    for (const Thing& thing : missing) result.Size += thing.Size;
    if (result.Size > kMostAtOnce) {
        result.Lacks = kLess;
        co_return;
    }
    if (!missing.empty()) DebugX::Log("New content on the server: <b>" + Utils::ParseBytes(result.Size) + "</b>");
    if (const auto disk = Device::DataDisk(); !missing.empty() && disk.Bytes > 0 && disk.FreeBytes < result.Size + kOwnRoom) {
        result.Lacks = kNoRoom;
        co_return;
    }
    Routine fetch = Fetch(missing, address, progress, result);
    co_await std::move(fetch);
}

}  // namespace

Routine Factory::LoadAssetCatalog(std::function<void(const AssetCatalogProgress&)> progress,
                                  std::function<void(const AssetCatalogResult&)> end) const {
    static int vain = 0;  // failed attempts in a row, without a byte
    AssetCatalogResult result;
    Offer offer = Offer::Read(Offered);
    if (!IsSum(offer.List)) offer.List.clear();
    Arrived arrived;
    if (const auto text = Files::Read(ArrivedPath("list.json")); text && !FromJson(*text, arrived)) arrived = {};
    const std::int64_t installed = offer.List.empty() ? 0 : Stock::ChangedIn(Files::Content());
    const bool isKnown =
        arrived.Offer == offer.List && arrived.Installed == installed && std::ranges::all_of(arrived.Things, IsHere);
    if (!offer.List.empty() && !isKnown) {
        arrived.Installed = installed;
        Routine supply = Supply(offer, progress, arrived, result);
        co_await std::move(supply);
        vain = result.Error && result.Downloaded == 0 ? vain + 1 : 0;
        if (vain >= kVainAttempts) result.Error = false, result.Lacks = kLess;
        if (!result.Error) {
            const bool isWhole = std::erase_if(arrived.Things, [](const Thing& thing) { return !IsHere(thing); }) == 0;
            arrived.Offer = isWhole && !result.Lacks ? offer.List : "";  // if empty, the next login tries again
            if (Files::Write(ArrivedPath("list.json"), ToJson(arrived)) && !arrived.Offer.empty()) ClearAway(arrived.Things);
        }
    }
    if (!result.Error) UseDownloads(offer.List.empty() ? std::vector<Thing>{} : arrived.Things);
    co_await NextFrame();
    if (end) Guarded("LoadAssetCatalog", [&] { end(result); });
}

}  // namespace Objects
