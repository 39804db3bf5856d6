#include "game/shop/DialogBuyItem.h"

#include <algorithm>

#include "base/Log.h"
#include "base/StringUtils.h"
#include "engine/Input.h"
#include "engine/Time.h"
#include "game/core/GameFarm.h"
#include "game/core/Global.h"
#include "game/core/GoTo.h"
#include "game/core/Inventory.h"
#include "game/core/TaskUtils.h"
#include "game/map/BuildingBehaviour.h"
#include "game/map/BuildingUtils.h"
#include "game/net/Operation.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/ProductCells.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "platform/AppStoreClient.h"
#include "records/Errors.h"
#include "records/requests/Production.h"
#include "rules/Action.h"

namespace {

constexpr const char* kAnswer = "Error in the answer of DialogBuyItem";

void Answer(const DialogBuyItem::Result& caller, DialogBuyItem::ConfirmResult result, std::int64_t price = 0) {
    Guarded(kAnswer, [&] { caller(result, price); });
}

bool HasBank() { return GoTo::Bank && AppStoreClient::IsThere(); }

}  // namespace

// A purchase under way. It goes on when the window is closed or opened for other goods, so it has its own copy of everything.
struct DialogBuyItem::Purchase {
    Consums goods, price;
    Result result;
    Vec3 place;  // on the screen
    std::shared_ptr<Net::AuthResponse::Player> player = Session::Mine();

    // False after a new login: the farm that the server sent then already includes this purchase.
    bool Counts() const { return player == Session::Mine(); }
};

void DialogBuyItem::Ask(Global::Amounts needed, Result result, UIUtils::Ticket ticket, Dialog* owner,
                        std::function<bool()> useful) {
    if (auto* dialog = DialogSystem::Get<DialogBuyItem>())
        dialog->Activate(needed, std::move(result), std::move(ticket.Use), ticket.Id, owner, std::move(useful));
    else
        Answer(result, ConfirmResult::CANCEL);
}

void DialogBuyItem::Awake() {
    OnClick("BtnRuby", [this] { ButtonBuy_Click(); });
    OnClick("BtnBuy", [this] { BtnGotoShop_Click(); });
    OnClick("ButtonTicket", [this] { ButtonTicket_Click(); });
    OnClick("ButtonGoToMyMarket", [this] { BtnGoToMyMarket(); });
}

void DialogBuyItem::Activate(const Global::Amounts& neededConsums, Result result, Callback<> resultTiket,
                             std::string_view ticketId, Dialog* dialogOwner, std::function<bool()> useful) {
    if (IsBuying() || neededConsums.empty()) return Answer(result, ConfirmResult::CANCEL);
    Report(ConfirmResult::CANCEL);  // to the previous caller
    // The previous caller may have opened this window again in reply. That request is cancelled, too.
    const Result reopened = std::exchange(_dialogResult, std::move(result));
    _resultTiket = std::move(resultTiket);
    _dialogOwner = dialogOwner;
    _useful = std::move(useful);

    _needed.clear();
    for (const auto& [type, amount] : neededConsums) _needed.push_back({type, amount});
    const Farm farm = MyFarm();
    _openHard = neededConsums.contains("ruby");
    const bool money = _openHard || neededConsums.contains("coins"), battery = neededConsums.contains("battery");
    _price = Inventory::RubyPrice(farm.config, _needed);
    // These purchases aren't possible on a friend's farm.
    const bool unsold = Session::OnFriendFarm() || Inventory::MayBuy(farm, _needed).Code == ErrorConsts::REFUSED;

    SetActive("ButtonTicket", !money && !ticketId.empty());
    if (!ticketId.empty()) Need("ButtonTicket").Need<Image>("Icon").SetSprite(ProjectUtils::GetProductIconById(ticketId));
    SetActive("BtnRuby", !money && !unsold);
    SetActive("MainText", !money || _needed.size() > 1);
    SetActive("BtnBuy", money);
    const bool bank = HasBank();
    SetKey("BtnBuy", bank ? "window.DialogBank" : "ui.close");
    Need("BtnBuy").Need("Icon").SetActive(bank);
    SetActive("ButtonGoToMyMarket", battery);
    SetText("BtnRuby", StringUtils::PrettyBigNumber(_price));
    TextOf("BtnRuby").SetColors(ProjectUtils::IsEnough("ruby", _price) ? "priceOk" : "priceBad");
    if (battery)
        SetKey("Hint", "enought.battery.hint", {{"coins", StringUtils::PrettyBigNumber(ProjectUtils::GetCoinsToBattery())}});
    else
        SetKey("Hint", money && (!bank || _needed.size() == 1) ? "enought.money.hint" : "enought.hint");

    Object& content = Need("ViewContent");
    content.DestroyChildren();
    for (const auto& one : _needed) {
        Object* cell = Templates::Make("MissingCell", &content);
        cell->Name = one.Type;
        cell->Get<NeedElement>()->Init(one, true);
    }
    constexpr double kAfterDrag = 1.5, kAfterTap = 0.7;  // seconds
    const bool isDragging = std::ranges::any_of(Input::Pointers(), &Pointer::Held);
    _sellsFrom = Time::UnscaledNow() + (isDragging ? kAfterDrag : kAfterTap);
    Open();
    Answer(reopened, ConfirmResult::CANCEL);
}

void DialogBuyItem::Report(ConfirmResult result) {
    _useful = {};
    Answer(std::exchange(_dialogResult, {}), result);
}

void DialogBuyItem::Update() {
    const std::int64_t now = GameClock::NowAtHome();
    if (std::exchange(_checkedTime, now) == now || IsBuying() || !_useful || _useful()) return;
    Close();
}

// The window always closes through Hide or SilentlyHidden, so both report the result.
void DialogBuyItem::Hide(Callback<> hidden) {
    _purchase = nullptr;
    Dialog::Hide(std::move(hidden));
    Report(ConfirmResult::CANCEL);
}
void DialogBuyItem::SilentlyHidden() {
    _purchase = nullptr;
    Dialog::SilentlyHidden();
    Report(ConfirmResult::CANCEL);
}

void DialogBuyItem::ButtonBuy_Click() {
    if (IsBuying() || IsProcessing() || Time::UnscaledNow() < _sellsFrom) return;
    const Consum price{"ruby", _price};
    if (!ProjectUtils::RemoveConsum(price)) return Activate(ProjectUtils::NeededConsumsArray({price}), {});
    const auto purchase = _purchase = std::make_shared<Purchase>(_needed, Consums{price}, std::exchange(_dialogResult, {}),
                                                                 Need("ViewContent").WorldPosition());
    const auto end = [window = Ref(this), purchase](ConfirmResult result, std::int64_t rubies) {
        if (window && window->_purchase == purchase) window->Close();
        Answer(purchase->result, result, rubies);
    };
    SendOperation(
        Requests::ConsumsBuy{purchase->goods},
        [purchase, end] {
            if (purchase->Counts()) {
                ProjectUtils::AddConsum(purchase->goods);
                OwnFarm farm = MyFarm();
                TaskUtils::Place = {purchase->place, true};
                Actions::Count(farm, purchase->price, {.Gained = purchase->goods});
            }
            end(ConfirmResult::OK, purchase->price.front().Amount);
        },
        [purchase, end] {
            if (purchase->Counts()) ProjectUtils::AddConsum(purchase->price);
            end(ConfirmResult::CANCEL, 0);
        });
}

void DialogBuyItem::BtnGotoShop_Click() {
    const bool task = _dialogOwner && _dialogOwner->Name() == "DialogBuyTask";
    const Result caller = std::exchange(_dialogResult, {});
    Close();
    Answer(caller, task ? ConfirmResult::CANCEL_WITH_CLOSE : ConfirmResult::CANCEL);
    if (HasBank()) GoTo::Bank(_openHard ? "ruby" : "coins");
}

void DialogBuyItem::ButtonTicket_Click() {
    if (IsBuying()) return;  // otherwise the player would pay twice
    const Callback<> use = std::exchange(_resultTiket, {});
    Guarded(kAnswer, [&] { use(); });
    Close();
}

void DialogBuyItem::BtnGoToMyMarket() {
    constexpr std::string_view kMarket = "market";
    const Ref<Building> market = BuildingUtils::GetBuildingByType(kMarket);
    const auto* kind = BuildingUtils::GetBuildData(kMarket);
    if (!market && !kind) return;
    DialogSystem::CloseAll();  // including this window
    if (market && market->Behavior) {
        market->Behavior->CenterCamOnMe(BuildingBehaviour::Zoom::Near);
        market->Behavior->Activate();
    } else {
        GoTo::Shop(*kind);
    }
}

template Component& AddNamed<DialogBuyItem>(Object&);
