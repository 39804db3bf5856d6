#include "base/Lookup.h"
#include "game/core/GameFarm.h"
#include "game/core/events/ProductionEvents.h"
#include "game/map/Act.h"
#include "game/services/ActionReports.h"
#include "game/services/AnalyticsManager.h"
#include "records/Progress.h"
#include "records/Slots.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/Buildings.h"
#include "rules/Greenhouse.h"
#include "rules/Orders.h"
#include "rules/Slots.h"

// Reports to analytics what the player does on the farm.

namespace {

class Report final : public Witness {
 public:
    Report(const ActionReport& row, About about, Then then) : _row(row), _about(std::move(about)), _then(std::move(then)) {}

    void Bought(const Consums& missing) override {
        for (const ActionGroup group : _row.Bought) ReportBought(group, missing, _about);
    }
    void Done(const Consums& price, const Outcome& outcome) override {
        _then(outcome, _about);
        Send(ReportSpent, _row.Spent, price);
        // A fertilized harvest counts twice.
        for (std::size_t i = 0; i <= outcome.Uncounted.size(); ++i) Send(ReportGained, _row.Gained, outcome.Gained);
    }

 private:
    void Send(decltype(ReportSpent)& report, const ReportedCases& cases, const Consums& goods) const {
        for (const ActionGroup group : cases.Groups)
            for (const ActionName name : cases.Names) report(group, name, goods, _about);
    }

    const ActionReport& _row;
    About _about;
    Then _then;
    const std::shared_ptr<const Net::Static::Static> _config = Session::Config();  // keeps it alive, as _about points into it
};

}  // namespace

// Copies the details before the action, because the action changes the player's records.
About AboutOf(const RequestKeys& keys) {
    const Farm farm = MyFarm();
    About about;
    const auto slot = SlotUtils::Find(farm.player, keys.Sid);
    const std::int64_t bid = slot ? slot->Bid : keys.Bid;
    if (slot) about.Slot = *slot;
    if (about.Slot && !keys.Pid.empty()) about.Slot->Product = keys.Pid;
    about.Product = farm.config.FindProduct(slot && keys.Pid.empty() ? slot->Pid : keys.Pid);
    if (const auto build = Buildings::Find(farm.player, bid))
        if (const auto* kind = farm.config.FindBuild(build->Type)) about.Building = {*kind, bid};
    if (const auto* kind = farm.config.FindBuild(keys.Type)) about.Building = *kind;
    about.Order = OrderUtils::Find(farm.player, keys.Oid);
    if (about.Order) about.Building.Kind = about.Order->Build;
    about.Greenhouse = GreenhouseUtils::Find(farm.player, bid);
    return about;
}

void AnalyticsManager::Watch(const E_Acts& action) {
    About about;
    Then then;
    for (const ActionReport& row : ActionReports())
        if (row.Fits(action.Request, about, then)) {
            action.Witness = std::make_unique<Report>(row, std::move(about), std::move(then));
            return;
        }
}

// A buff starts by itself when the player gets it. No request is sent for that, so it is reported here.
void AnalyticsManager::OnBuff(const E_BuffActivate& event) {
    const auto* data = MyFarm().config.FindBuff(event.Buff->BuffInfoId);
    const auto accepts = [&](const char* what) { return Contains(data->AcceptablePayloads, what); };
    const auto report = [&](ActionGroup group, ActionName name) { ReportSpent(group, name, {{data->Id, 1}}); };
    if (data->Type == "produce")
        report(accepts("agriculture") || accepts("fruits") ? ActionGroup::fields : ActionGroup::produce, ActionName::speed_up);
    if (data->Type == "storage")
        report(accepts("barn")   ? ActionGroup::barn
               : accepts("silo") ? ActionGroup::warehouse
                                 : ActionGroup::produce,
               ActionName::add_slot);
}
