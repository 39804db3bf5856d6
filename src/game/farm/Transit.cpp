#include "game/farm/Transit.h"

#include <algorithm>
#include <utility>

#include "base/EnumerableEx.h"
#include "base/Fault.h"
#include "engine/Options.h"
#include "engine/Routine.h"
#include "engine/Tween.h"
#include "engine/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "game/core/DebugX.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/farm/LoadingCanvas.h"
#include "records/Player.h"
#include "records/static/Static.h"
#include "records/static/Texts.h"

namespace {

// Returns any of the texts whose key contains this one, or "".
std::string AnyText(std::string_view key) {
    std::vector<std::string_view> keys;
    for (const auto& row : Session::Config()->LocDatas)
        if (row.Key.find(key) != key.npos) keys.push_back(row.Key);
    if (keys.empty()) return {};
    return LocalizeManager::Get(keys[std::size_t(EnumerableEx::SharedDice().Below(0, std::int64_t(keys.size())))]);
}

class Transit final : public Component {
 public:
    void Start() override {
        LoadingCanvas::Cover(Host().Need<Image>("Background"), "story/loading");
        SetProgress(0);
        StartRoutine(*this, Go());
    }

 private:
    Routine Go() {
        constexpr float kStep = 0.1f;
        Tweens::KillAll();
        Global& global = *Global::Instance();
        const bool visits = std::exchange(global.IsGoToFriendFarm, false);
        Host().Need<Label>("LoadingText").SetText(AnyText(visits ? "friendFarm.loading.In" : "friendFarm.loading.Out"));
        global.IsFriendFarm = visits;
        global.FullData->Player = visits ? global.FriendProfile : global.MyProfile;
        if (visits)
            global.SetupUpdateTime(global.FullData->Time, true);
        else
            global.SetupUpdateTime(global.MyProfileTime, false);
        const auto& service = global.FullData->Player->Service;
        DebugX::Log("TransitStart <b>Seed: " + std::to_string(service.Seed) + "   SeedID: " + std::to_string(service.SeedId) +
                    "</b>");

        // Takes at least a second, so that the player can read the text.
        const auto farm = Scenes::LoadInBackground("Main", false);
        for (float shown = 0; shown < 1 || farm->Progress < 0.9f; shown += 0.1f) {
            SetProgress(std::min({1.f, shown, 0.5f + farm->Progress / 1.8f}));
            co_await Seconds(kStep);
        }
        SetProgress(1);
        co_await NextFrame();
        farm->AllowActivation = true;
    }

    void SetProgress(float share) {
        RectTransform& fill = *Host().Need("Fill").Rect;
        fill.Set({0, 0}, {share, 1}, {0, 0.5f}, {0, 0}, {0, 0});
        fill.Host().SetActive(share > 0.02f);  // if it were narrower than its round ends, it would look broken
    }
};

}  // namespace

void BuildTransit() {
    Object* screen = Templates::Make("Transit", &Canvas::Make("TransitCanvas").Host());
    Assert(screen, "the scene Transit has a template");
    screen->Add<Transit>();
}
