#include "played/CuriousChild.h"

#include "base/Lookup.h"
#include "engine/Input.h"
#include "engine/Touchables.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/map/BuildingUtils.h"
#include "game/map/Game.h"
#include "game/ui/DialogSystem.h"
#include "records/Slots.h"
#include "rules/Buildings.h"

// All buttons and places that can be touched now, except the one that ends the game. One time in four only those in Loves, if
// there are any.
std::vector<Vec2> CuriousChild::Places() {
    std::vector<Vec2> places, loved;
    for (const Touchable& one : Touchables::All()) {
        if (!one.Button || !one.Reachable || one.Name.ends_with("/ButtonExit")) continue;
        const Vec2 place{one.Point.x, float(App::Height()) - one.Point.y};
        places.push_back(place);
        if (Contains(Loves, one.Name.substr(one.Name.rfind('/') + 1))) loved.push_back(place);
    }
    return loved.empty() || Below(4) ? places : loved;
}

// Up to three fingers, each of which is pressed, moved and lifted at any time.
void CuriousChild::UseFingers(const std::vector<Vec2>& places) {
    constexpr int kFingers = 3;
    bool isDown[kFingers] = {};
    const auto send = [](int finger, Vec2 place, bool down, bool moved) {
        Input::SendFinger(finger, {place.x, float(App::Height()) - place.y}, down, moved);
    };
    Input::PretendTouch(true);
    for (std::size_t steps = 4 + Below(20); steps > 0; --steps) {
        const int finger = int(Below(kFingers));
        const Vec2 place = places[Below(places.size())];
        const bool moves = isDown[finger] && Below(2) == 0;
        if (!moves) isDown[finger] = !isDown[finger];
        send(finger, place, isDown[finger], moves);
        Frames(int(Below(4)) + int(Below(10) == 0 ? 40 : 0));
    }
    for (int finger = 0; finger < kFingers; ++finger)
        if (isDown[finger]) send(finger, places[Below(places.size())], false, false);
    Frames(2);
    Input::PretendTouch(Setting("FINGERS", 0));
}

void CuriousChild::Touch() {
    Wait(0.05f * float(Below(20)));
    const Dialog* question = DialogSystem::Get("DialogConfirm");
    if (!question) return Wait(1);  // the scene is being loaded
    if (!question->IsClose()) {
        Wait(0.5f);
        if (DialogSystem::IsOpen("DialogConfirm")) Tap("ButtonNo");  // the question whether to leave the farm
        return;
    }
    const std::vector<Vec2> places = Places();
    if (places.empty()) return;
    const Vec2 place = places[Below(places.size())];
    switch (Below(10)) {
        case 0: Key("Escape"); break;
        case 1: Tap(place), Tap(place); break;
        case 2: Hold(place, 0.9f); break;
        case 3: Drag(place, places[Below(places.size())], 0.3f); break;
        case 4: UseFingers(places); break;
        default: Tap(place);
    }
}

void CuriousChild::Rest() {
    UntilAnswered();
    Wait(3);
    DialogSystem::CloseAll(true);  // a window may have opened by itself
    Wait(1);
    if (Session::OnFriendFarm()) {
        GoHome();
        Wait(2);
    }
    const Global& global = *Global::Instance();
    for (const auto* waiting : {&global.Waitable_IncomingConsums, &global.Waitable_OutgoingConsums})
        for (const auto& [type, amount] : *waiting) EXPECT_EQ(amount, 0) << type << " is still promised";
    for (const auto& [kind, amount] : global.Waitable_Buildings) EXPECT_EQ(amount, 0) << kind << " is still awaited";
    EXPECT_FALSE(global.Game->DropBuildingNetworkWait);
    for (const auto& build : Player().Builds) {
        if (!Buildings::KindOf(MyFarm(), *build)) continue;  // the configuration no longer has it, so it isn't shown
        const Building* building = BuildingUtils::GetBuildingById(build->Id);
        ASSERT_TRUE(building) << build->Type;
        EXPECT_FALSE(building->IsRemoveNow || building->IsBlockMove) << build->Type << " is stuck";
    }
    for (const auto& slot : Player().Slots) EXPECT_FALSE(slot->NetworkWait) << slot->Pid << " is stuck";
}
