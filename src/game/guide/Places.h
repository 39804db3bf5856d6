#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

#include "records/Consum.h"

class Building;

// Questions that the guide's script asks about the player's farm. Functions that return a building return null if there is
// none.
namespace GuidePlaces {

// A kind of building as a template argument: Has<"mill">().
template <std::size_t N>
struct Kind {
    char text[N];
    constexpr Kind(const char (&from)[N]) { std::copy_n(from, N, text); }
    constexpr operator std::string_view() const { return {text, N - 1}; }
    friend constexpr bool operator==(std::string_view name, const Kind& kind) { return name == std::string_view(kind); }
};

// ---- buildings
std::int64_t Level();
bool IsNewcomer();  // up to level 3; newcomers get more help
std::size_t CountOf(std::string_view kind);
Building* First(std::string_view kind);         // preferably one that isn't covered
Building* Site(std::string_view kind);          // a building site of that kind
Building* SiteToFinish(std::string_view kind);  // the same, but null while only rubies could speed it up
bool IsReady(const Building* site);
bool IsUnderInterface(const Building& building);  // the interface covers its middle
bool IsBehindAnother(const Building& building);   // another building covers its middle
bool IsHidden(const Building& building);          // the interface or another building covers its middle
bool IsBuried(const Building& building);          // other buildings cover it so far that it can't be tapped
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
// True if the job that the building is doing now can be finished at once for free.
bool IsFreeToHurry(const Building* building);
template <Kind K>
bool IsTooLateToHurry() {
    return !IsFreeToHurry(Site(K));
}
Consums PriceOfNew(std::string_view kind);  // empty when the player can't have more of them
template <Kind K>
bool IsSiteReady() {
    return Has<K>() || IsReady(Site(K));
}
// Also true while the player is unwrapping the finished building.
template <Kind K>
bool IsUnwrapped() {
    return !Site(K);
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
bool SeesFriends();  // the list at the lower edge of the screen is open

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
Building* SugarCaneField();  // preferably with ripe sugar cane
Building* FreeField();
Building* FrontField();  // the lowest one on the screen
bool HasHarvested();
bool HasSown();
bool HasSownWheat();
Building* IdleField();    // ripe, or free while the player has seeds
std::string SeedToSow();  // path of the widget for the crop that the player has least of; "" without any seeds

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
bool HasServedThePier();   // has completed an order for one of the pier's customers; Irma comes only after that
bool IsIrmaNotExpected();  // the player hasn't served the pier yet, or has served Irma already
Consums WishOfVisitor(std::string_view who);  // empty while the visitor is away or has just got the goods
template <Kind K>
Consums WishOf() {
    return WishOfVisitor(K);
}
template <Kind K>
Building* VisitorWithWish() {
    return WishOfVisitor(K).empty() ? nullptr : First(K);
}
std::int64_t MissingFor(const Consums& wish);  // what the missing goods are worth, in hundredths of a ruby
Consums EasiestWishAtThePier();
std::string CardOfWishAtThePier();  // path of the card of that order; "" if it needn't be selected

bool IsBoatBack();                   // at the pier, with its reward
bool HasHeard(std::int32_t phrase);  // the player has read the phrase with this Id

// ---- wild plants, stones and chests
Building* Bush();
Building* Stone();
Building* Tree();
bool LacksToolFor(const Building* wild);  // the player doesn't own the tools to remove it, and would pay rubies for them
template <Building* (*Wild)()>
bool LacksTool() {
    return LacksToolFor(Wild());
}
Building* WildWithCoins();  // the nearest to the front field that the player can remove now and that yields coins
Building* AnyChest();       // preferably one that is unlocked already
Building* LockedChest();
bool NoLockedChest();
bool PicksALock();
bool LacksKey();  // the player has no golden key, and no chest is unlocked or just being opened with the last key

}  // namespace GuidePlaces
