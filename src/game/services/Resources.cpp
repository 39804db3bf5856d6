#include "game/services/Resources.h"

#include <algorithm>

#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/SystemEx.h"
#include "game/map/Building.h"
#include "game/services/AnalyticsManager.h"
#include "game/services/ResourceCases.h"
#include "records/Slots.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

namespace {

struct Kind {
    char letter;
    const char* event;  // the name of the event, and of its attribute with the amount
};
constexpr Kind kKinds[] = {{'G', "Gold"}, {'D', "Diamonds"}, {'S', "Special"}, {'T', "Ticket"}, {'B', "Buffs"}};

char LetterOf(const Net::Static::ProductData& product) {
    if (product.Id == "coins") return 'G';
    if (product.Id == "ruby") return 'D';
    if (product.Storage == "tickets") return 'T';
    if (product.Storage == "buffs") return 'B';
    return product.IsSpecial ? 'S' : ' ';
}

// The kind as which this row reports the amount; null when the row doesn't fit.
const Kind* KindFor(const ResourceCase& row, const ReportedAmount& amount, char letter) {
    const std::string_view kinds = row.Kinds;
    if (kinds.ends_with('*')) letter = kinds[0];
    if (kinds.find(letter) == kinds.npos || (row.When && !row.When(amount))) return nullptr;
    return std::find_if(std::begin(kKinds), std::end(kKinds), [&](const Kind& kind) { return kind.letter == letter; });
}

EventAnalytics::Attributes AttributesOf(const ResourceCase& row, const ReportedAmount& amount, const Kind& kind) {
    EventAnalytics::Attributes attributes{{"Action type", std::string(EnumName(amount.Type))},
                                          {"Action group", SystemEx::ConvertAnalyticsParam(amount.Group)}};
    // Adds an attribute unless the row has its own value for it.
    const auto usually = [&](std::string_view key, const std::string& value) {
        if (std::none_of(std::begin(row.Attributes), std::end(row.Attributes), [&](const auto& own) { return own.Key == key; }))
            attributes.emplace_back(key, value);
    };
    usually("Action name", SystemEx::ConvertAnalyticsParam(amount.Name));
    for (const ReportedAttribute& own : row.Attributes) {
        if (own.Key.empty()) break;
        if (auto value = own.Read ? own.Read(amount) : std::string(own.Text)) attributes.emplace_back(own.Key, *std::move(value));
    }
    if (kind.letter == 'S') {
        usually("Additional name", amount.Amount.Type);
        usually("Additional type", amount.Product.ResourceType);
    }
    if (kind.letter == 'T' || kind.letter == 'B') usually("Object name", amount.Amount.Type);
    attributes.emplace_back(kind.event, std::to_string(amount.Amount.Amount));
    return attributes;
}

}  // namespace

ReportedBuilding::ReportedBuilding(const Building& building)
    : Kind(building.Type()), Group(building.Group()), Number(building.Id()) {}
ReportedBuilding::ReportedBuilding(const Net::Static::BuildData& kind, std::int64_t number)
    : Kind(kind.Id), Group(kind.Group), Number(number) {}
ReportedSlot::ReportedSlot(const Net::AuthResponse::PlayerSlot& slot) : Id(slot.Id), Product(slot.Pid) {}

void ReportGained(ActionGroup group, ActionName name, const Consums& goods, const ResourceDetails& details) {
    AnalyticsManager::Events_AllResources(ActionType::get, group, name, goods, details);
}
void ReportSpent(ActionGroup group, ActionName name, const Consums& goods, const ResourceDetails& details) {
    AnalyticsManager::Events_AllResources(ActionType::spent, group, name, goods, details);
}
void ReportBought(ActionGroup group, const Consums& missing, const ResourceDetails& details) {
    ResourceDetails paid = details;
    for (const auto& one : missing) {
        paid.Bought = one;
        ReportSpent(group, ActionName::add_res, {{"ruby", ProjectUtils::GetConsumRubyPrice(one)}}, paid);
        ReportGained(group, ActionName::add_res, {one}, details);
    }
}

void AnalyticsManager::Events_AllResources(ActionType type, ActionGroup group, ActionName name, const Consums& consums,
                                           const ResourceDetails& details) {
    AnalyticsManager* self = Instance();
    if (!self || !self->IsReady("Events_AllResources")) return;
    Guarded("Events_AllResources. Error in send analytics events", [&] {
        const bool isGain = type == ActionType::get;
        std::vector<const ResourceCase*> rows;  // the rows for this group and name
        for (const ResourceCase& row : ResourceCases())
            if (row.IsGain == isGain && row.Groups.Has(group) && row.Names.Has(name)) rows.push_back(&row);
        for (const auto& consum : consums) {
            const auto* product = MyFarm().config.FindProduct(consum.Type);
            if (!product || product->Id == "xp") continue;
            const ReportedAmount amount{type, group, name, consum, *product, details};
            const char letter = LetterOf(*product);
            const Kind* kind = nullptr;
            for (const ResourceCase* row : rows)
                if ((kind = KindFor(*row, amount, letter))) {
                    self->Send(kind->event, AttributesOf(*row, amount, *kind));
                    break;
                }
            // Season gifts for which no event was sent count as progress of the season.
            if (!kind && isGain && group == ActionGroup::event_season &&
                (name == ActionName::free || name == ActionName::special))
                self->Attribution_EventSeason();
        }
    });
}
