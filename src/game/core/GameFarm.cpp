#include "game/core/GameFarm.h"

#include <utility>

#include "base/Lookup.h"
#include "game/core/EventManager.h"
#include "game/core/FlyingGoods.h"
#include "game/core/Global.h"
#include "game/core/Inventory.h"
#include "game/core/TaskUtils.h"
#include "game/core/events/AppEvents.h"
#include "game/core/events/ProductionEvents.h"
#include "game/core/events/ProgressEvents.h"
#include "platform/AppStoreClient.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Static.h"

namespace {

class GameEffects final : public Effects {
    std::int64_t Spendable(const Farm&, std::string_view type) const override { return ProjectUtils::GetTotalConsumAmount(type); }
    bool IsComing(std::string_view type) const override {
        return ValueOf(Global::Instance()->Waitable_IncomingConsums, type) > 0;
    }
    void Change(OwnFarm&, std::string_view type, std::int64_t amount) override {
        const auto& [place, isUI] = TaskUtils::Place;
        const bool hasPig = AppStoreClient::IsThere();  // without a store there is no piggy bank on the screen
        if ((type == "seasonExp" || (type == "piggybank" && hasPig)) && place != Vec3())
            AnimateReward({{std::string(type), amount}}, place, isUI);
        else if (amount >= 0)
            ProjectUtils::AddConsum(type, amount);
        else
            ProjectUtils::RemoveConsum(type, amount);
    }
    void CustomChanged(OwnFarm&, std::string_view key) override { EventManager::TriggerEvent(E_ChangeCustoms{std::string(key)}); }
    void BuffChanged(OwnFarm&, const std::shared_ptr<Net::AuthResponse::Buff>& buff) override {
        EventManager::TriggerEvent(E_BuffUpdate{buff});
    }
    void TaskCounted(OwnFarm&, std::string_view tracker) override {
        if (tracker == "achievs" && !Session::OnFriendFarm()) EventManager::TriggerEvent(E_AchievsUpdate{});
        if (tracker == "season") EventManager::TriggerEvent(E_SeasonStageComplete{});
    }
    void ChainTaskCounted(OwnFarm&, const Net::AuthResponse::ChainTask& task) override {
        if (task.IsCompleted) EventManager::TriggerEvent(E_ChainTaskComplete{&task});
        EventManager::TriggerEvent(E_ChainTaskUpdate{&task});
    }
};

OwnFarm Of(const std::shared_ptr<Net::AuthResponse::Player>& player, std::int64_t now) {
    static GameEffects effects;
    static const Net::Static::Static kNoConfiguration;
    static Net::AuthResponse::Player nobody;  // static: windows that open before a login keep references to it
    Global* global = Global::Instance();
    return {player ? *player : nobody, global && global->Static ? *global->Static : kNoConfiguration, now, effects};
}

std::int64_t asOf = 0;

}  // namespace

FarmAsOf::FarmAsOf(std::int64_t now) : _before(std::exchange(asOf, now)) {}
FarmAsOf::~FarmAsOf() { asOf = _before; }

OwnFarm MyFarm() {
    Global* global = Global::Instance();
    return Of(global ? global->MyProfile : nullptr, asOf ? asOf : global ? global->MyTime() : 0);
}

Farm FarmOnScreen() {
    Global* global = Global::Instance();
    return Of(global && global->FullData ? global->FullData->Player : nullptr, global ? global->Time() : 0);
}
