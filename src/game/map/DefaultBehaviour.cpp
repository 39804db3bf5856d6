#include "game/map/DefaultBehaviour.h"

#include <algorithm>

#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/map/Bubbles.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/SelectorBuild.h"
#include "game/map/Windows.h"
#include "records/static/Farm.h"

void DefaultBehaviour::OnMouseDown() {
    if (const Ref<Game> game = Global::Instance()->Game; game && game->SelectorBuild) game->SelectorBuild->Hide();
}

void DefaultBehaviour::Activate() {
    Windows::CloseAll();
    if (const Ref<Game> game = Global::Instance()->Game; game && game->SelectorBuild) game->SelectorBuild->Hide();
    View().SetSkeletonPlayAnimation("touch", false);
    if (StaticData() && IsUpcoming(*StaticData())) ShowText(LocalizeManager::Get("content.upcoming"));
}

bool IsUpcoming(const Net::Static::BuildData& kind) {
    const auto& upcoming = Global::AllUpcomingBuildIDs;
    return std::find(upcoming.begin(), upcoming.end(), kind.Id) != upcoming.end() || FindBehaviour(kind.Group, kind.Id).upcoming;
}

void DefaultBehaviour::ShowText(std::string_view text) { InfoText::Say(View(), text); }

void DefaultBehaviour::Remove(Callback<>, Callback<>) {}
