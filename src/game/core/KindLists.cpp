#include "game/core/KindLists.h"

#include "game/core/GameFarm.h"
#include "game/core/Session.h"
#include "records/static/Farm.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Seasons.h"

const std::vector<std::string> KindLists::AllUpcomingBuildIDs{"main_house", "main_house_repair"};

const KindLists::BuildIDLists& KindLists::BuildIDs() {
    const auto& config = _session.Static;
    if (_buildIDsOf == config) return _buildIDs;
    _buildIDs = {};
    _buildIDsOf = config;
    if (!config) return _buildIDs;
    auto add = [&](std::vector<std::string>& list, std::initializer_list<std::string_view> groups, int season = 0) {
        for (std::string_view group : groups)
            for (const auto& kind : config->BuildDatas)
                if (kind.Group == group && (season == 0 || (season > 0) == !kind.SeasonId.empty())) list.push_back(kind.Id);
    };
    add(_buildIDs.Flags, {"flag"});
    add(_buildIDs.Decor, {"decor", "fence", "vegetable"}, -1);
    add(_buildIDs.SeasonDecor, {"decor", "fence"}, 1);
    add(_buildIDs.Vegetables, {"vegetable"});
    add(_buildIDs.Buildings, {"yard", "hive", "produce", "market", "catalyst", "sprinkle", "greenhouse"});
    add(_buildIDs.Plants, {"flower", "fruit_tree"});
    for (auto* list : {&_buildIDs.Flags, &_buildIDs.Decor, &_buildIDs.SeasonDecor, &_buildIDs.Vegetables})
        _buildIDs.Storable.insert(_buildIDs.Storable.end(), list->begin(), list->end());
    return _buildIDs;
}

std::vector<std::string> KindLists::CurrentDecorBuildIDs() {
    std::vector<std::string> ids;
    const Farm farm = MyFarm();
    if (!SeasonUtils::IsPlayerSeasonActive(farm)) return ids;
    const auto* season = SeasonUtils::GetActiveSeasonData(farm);
    for (const auto& kind : farm.config.BuildDatas)
        if (kind.SeasonId == season->Id) ids.push_back(kind.Id);
    return ids;
}
