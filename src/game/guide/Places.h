#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

#include "records/Consum.h"

class Building;

// What the guide's script asks of the player's farm.
namespace GuidePlaces {

// A kind of building as part of a function's name: Has<"mill">.
template <std::size_t N>
struct Kind {
    char text[N];
    constexpr Kind(const char (&from)[N]) { std::copy_n(from, N, text); }
    constexpr operator std::string_view() const { return {text, N - 1}; }
    friend constexpr bool operator==(std::string_view name, const Kind& kind) { return name == std::string_view(kind); }
};

// ---- buildings
std::int64_t Level();
bool IsNewcomer();  // he has hardly begun, and finds little to do by himself
std::size_t CountOf(std::string_view kind);
Building* First(std::string_view kind);         // on the player's land
Building* Site(std::string_view kind);          // where one is being built,
Building* SiteToFinish(std::string_view kind);  // unless only rubies would hurry it
bool IsReady(const Building* site);
bool IsUnderInterface(const Building& building);  // a panel lies over it
bool IsHidden(const Building& building);          // or a crop
bool IsBuried(const Building& building);          // behind what stands there, so that no finger finds it
template <std::int64_t N>
bool Above() {
    return Level() > N;
}
template <Kind K>
bool Has() {
    return CountOf(K) > 0;
}
template <Kind K>
bool Lacks() {
    return CountOf(K) == 0;
}
template <Kind K>
Building* SiteOf() {
    return SiteToFinish(K);
}
template <Kind K>
bool IsBought() {
    return Has<K>() || Site(K);
}
bool IsFreeToHurry(const Building* building);  // what it works at now, which may stand before what is wanted
template <Kind K>
bool IsTooLateToHurry() {
    return !IsFreeToHurry(Site(K));
}
Consums PriceOfNew(std::string_view kind);  // nothing while he may have no more of them
template <Kind K>
bool IsSiteReady() {
    return Has<K>() || IsReady(Site(K));
}

bool IsWindowClosed(std::string_view name);
template <Kind Window>
bool IsClosed() {
    return IsWindowClosed(Window);
}
template <Kind Window>
bool IsOpen() {
    return !IsWindowClosed(Window);
}
bool SeesFriends();  // in the list at the lower edge

Consums PriceOfRepair(std::string_view kind);
template <Kind K>
Consums PriceOf() {
    return PriceOfRepair(K);
}

// ---- fields
template <std::size_t N>
bool HasFields() {
    return CountOf("field") >= N;
}
Building* RipeField();  // of sugar cane, or at least one on which it grows
Building* FreeField();
Building* FrontField();  // the one nearest to the player
bool HasHarvested();
bool HasSown();
bool HasSownWheat();
Building* IdleField();    // ripe, or free for a seed that he has
std::string SeedToSow();  // in its panel: of the crop that he has least of

// ---- hens and sugar
bool HasAHen();
bool HasThreeHens();
Consums PriceOfAHen();
bool HasFedAHen();
bool HasFed();
bool MakesSugar();
bool HadSugar();
Consums ABagOfSugar();

// ---- visitors
bool IsVisitorComing(std::string_view who);
bool IsVisitorHere(std::string_view who);
template <Kind K>
bool IsComing() {
    return IsVisitorComing(K);
}
template <Kind K>
bool IsHere() {
    return IsVisitorHere(K);
}
bool HasServedLucas();
bool HasServedThePier();                      // which brings Irma, too
bool HasNoNewsForIrma();                      // or he knows her already
Consums WishOfVisitor(std::string_view who);  // while he is here
template <Kind K>
Consums WishOf() {
    return WishOfVisitor(K);
}
std::int64_t MissingFor(const Consums& wish);  // in hundredths of a ruby
Consums EasiestWishAtThePier();
std::string CardOfWishAtThePier();  // of that one, while another one is chosen

bool IsBoatBack();                  // at the pier, with its reward
bool HasHeard(std::int32_t words);  // of the guide, by their part

// ---- what grows wild
Building* Bush();
Building* Stone();
Building* Tree();
bool LacksToolFor(const Building* wild);  // only rubies would bring him one
template <Building* (*Wild)()>
bool LacksTool() {
    return LacksToolFor(Wild());
}
Building* WildWithCoins();  // the nearest to his fields that he can clear now, and that brings coins
Building* AnyChest();       // one that is open already goes first
Building* LockedChest();
bool NoLockedChest();
bool PicksALock();
bool LacksKey();  // nor has he just opened a chest with the last one

}  // namespace GuidePlaces
