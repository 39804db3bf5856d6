#include "game/map/DefaultBehaviour.h"

#include <algorithm>

#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/SelectorBuild.h"
#include "game/map/Windows.h"

void DefaultBehaviour::OnMouseDown() {
    if (const Ref<Game> game = Global::Instance()->Game; game && game->SelectorBuild) game->SelectorBuild->Hide();
}

void DefaultBehaviour::Activate() {
    Windows::CloseAll();
    if (const Ref<Game> game = Global::Instance()->Game; game && game->SelectorBuild) game->SelectorBuild->Hide();
    View().SetSkeletonPlayAnimation("touch", false);
    const auto& upcoming = Global::AllUpcomingBuildIDs;
    if (std::find(upcoming.begin(), upcoming.end(), Building.Type()) != upcoming.end()) ShowText(LocalizeManager::Get("content.upcoming"));
}

void DefaultBehaviour::ShowText(std::string_view text) { InfoText::Say(View(), text); }

void DefaultBehaviour::Remove(Callback<>, Callback<>) {}
