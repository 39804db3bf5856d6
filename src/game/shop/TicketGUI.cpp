#include "base/Lookup.h"
#include "engine/ui/Layout.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ResourceEvents.h"
#include "game/shop/TicketUtils.h"
#include "game/ui/GetterController.h"
#include "game/ui/Placement.h"
#include "game/ui/TellingSign.h"
#include "game/ui/Tooltip.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"

namespace TicketUtils {

std::vector<std::string> GetAllTicketsId() {
    std::vector<std::string> ids;
    for (const auto& product : MyFarm().config.ProductDatas)
        if (product.Storage == TicketStorage) ids.push_back(product.Id);
    return ids;
}

bool ExistPlayerTickets() { return !ProjectUtils::GetConsumsByStorage(TicketStorage).empty(); }

}  // namespace TicketUtils

// Lists all tickets of the player, beside the icon that was tapped.
class PanelTicketDescription final : public Tooltip {
 public:
    void Activate(RectTransform& beside) {
        auto tickets = ProjectUtils::GetConsumsByStorage(TicketUtils::TicketStorage);
        if (!ProjectUtils::GetConstBool("seasonTaskSkipEnable"))
            std::erase_if(tickets, [](const auto& ticket) { return ticket.Type == TicketUtils::TicketSeasonTask; });
        Object& rows = Need("Rows");
        rows.DestroyChildren();
        rows.Get<GridLayout>()->Columns = tickets.size() > 1 ? 2 : 1;
        std::vector<Label*> names;
        for (const auto& ticket : tickets) {
            Object& row = *Templates::Make("TicketElement", &rows);
            row.Need<Image>("Icon").SetSprite(ProjectUtils::GetProductIconById(ticket.Type));
            row.Need<Label>("Count").SetText("x" + std::to_string(ticket.Amount));
            names.push_back(&row.Need<Label>("Name"));
            names.back()->SetKey(ticket.Type);
            row.Need<Label>("Hint").SetKey("products." + ticket.Type + ".hint");
        }
        OpenFor(beside.Host());
        UIUtils::EvenOutFonts(names);
        PlaceBeside(*Host().Rect, beside, LastPlace::BelowRight);
    }
};

// The icon on the main screen that shows that the player has tickets. New tickets fly to it.
class TicketGUI final : public Component {
 public:
    void Start() override {
        _ids = TicketUtils::GetAllTicketsId();
        EventManager::AddListener<&TicketGUI::OnChangeTotalConsum>(this);
        GetterController::AddDroppedItemGetter(TicketUtils::TicketStorage, &Host().Need("Content"));
        Redraw();
    }

 private:
    void Redraw() { UIUtils::ShowSign(Host(), TicketUtils::ExistPlayerTickets()); }
    void OnChangeTotalConsum(const E_ChangeTotalConsum& change) {
        if (Contains(_ids, change.Consum.Type)) Redraw();
    }
    std::vector<std::string> _ids;
};

class TicketGUIElement final : public TellingSign {
 public:
    void OnShortTap() override {
        if (auto* panel = PanelSystem::Get<PanelTicketDescription>()) panel->Activate(*Host().Rect);
    }
};

template Component& AddNamed<PanelTicketDescription>(Object&);
template Component& AddNamed<TicketGUI>(Object&);
template Component& AddNamed<TicketGUIElement>(Object&);
