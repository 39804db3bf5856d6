#include "game/map/DefaultBehaviour.h"

#include "base/Lookup.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/map/BehaviourTable.h"
#include "game/map/BuildingView.h"
#include "game/map/Windows.h"
#include "records/static/Farm.h"

void DefaultBehaviour::OnMouseDown() { Deselect(); }

void DefaultBehaviour::Activate() {
    Windows::CloseAll();
    Deselect();
    View().SetSkeletonPlayAnimation("touch", false);
    if (StaticData() && IsUpcoming(*StaticData())) ShowText(LocalizeManager::Get("content.upcoming"));
}

bool IsUpcoming(const Net::Static::BuildData& kind) { return Contains(Global::AllUpcomingBuildIDs, kind.Id); }

void DefaultBehaviour::Remove() {}
