#include "game/core/KindLists.h"

#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Session.h"
#include "records/static/Farm.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Kinds.h"
#include "rules/Seasons.h"

const std::vector<std::string> KindLists::AllUpcomingBuildIDs{"main_house", "main_house_repair"};

const KindLists::BuildIDLists& KindLists::BuildIDs() {
    const auto& config = _session.Static;
    if (_buildIDsOf == config) return _buildIDs;
    _buildIDs = {};
    _buildIDsOf = config;
    if (!config) return _buildIDs;
    for (const auto& kind : config->BuildDatas) {
        // Without a picture: this kind is newer than the game.
        if (!Objects::Factory::Instance().GetShopIcon(kind.Id)) continue;
        const bool seasonal = !kind.SeasonId.empty();
        switch (Kinds::Of(kind).ShopTab) {
            case Kinds::ShopTab::None: break;
            case Kinds::ShopTab::Buildings: _buildIDs.Buildings.push_back(kind.Id); break;
            case Kinds::ShopTab::Plants: _buildIDs.Plants.push_back(kind.Id); break;
            case Kinds::ShopTab::Flags: _buildIDs.Flags.push_back(kind.Id); break;
            case Kinds::ShopTab::Decor: (seasonal ? _buildIDs.SeasonDecor : _buildIDs.Decor).push_back(kind.Id); break;
            case Kinds::ShopTab::Vegetables:
                _buildIDs.Vegetables.push_back(kind.Id);
                if (!seasonal) _buildIDs.Decor.push_back(kind.Id);
                break;
        }
    }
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
