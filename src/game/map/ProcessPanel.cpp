#include "game/map/ProcessPanel.h"

#include "base/StringUtils.h"
#include "engine/draw/Camera.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/map/BuildingView.h"
#include "game/map/Game.h"
#include "game/map/MainCameraController.h"
#include "game/ui/UIUtils.h"

void ProcessPanel::Awake() {
    OnClick("ButtonSkip", [this] { Tap(); });
    OnClick("ButtonOK", [this] { Tap(); });
    _timerRedraw.Add<&ProcessPanel::Redraw>(this);
}

void ProcessPanel::OnEnable() {
    _timerRedraw.Start();
    _confirmed = false;
    RedrawButtons();
}

void ProcessPanel::OnDisable() { _timerRedraw.Stop(); }

void ProcessPanel::OpenFor(Building& building, Object* owner) {
    _building = building;
    _owner = owner;
    _confirmed = false;
    if (!GetLook().waits) return;
    SetText("Text", [this] { return _building ? Caption() : ""; });
    Redraw();
    Open();
    Follow();
}

std::string ProcessPanel::Caption() const { return LocalizeManager::Get("builds." + _building->Type()); }

void ProcessPanel::Redraw() {
    if (!_building) return;
    const Look look = GetLook();
    look.waits ? ShowLook(look) : Ended();
}

void ProcessPanel::ShowLook(const Look& look) {
    Need<Image>("FillImage").Fill.amount = look.done;
    SetText("Timer", look.time);
    TextOf("Timer").SetColors(look.timeColors);
    _price = look.price;
    RedrawButtons();
    const bool free = _price.Amount <= 0;
    Need("ButtonSkip").Need("Icon").SetActive(!free);
    for (const char* label : {"SkipPrice", "OKPrice"}) {
        free ? SetKey(label, "ui.free") : SetText(label, StringUtils::PrettyBigNumber(_price.Amount));
        TextOf(label).SetColors(ProjectUtils::CheckIsCanBuy(_price) ? "priceOk" : "priceBad");
    }
}

void ProcessPanel::RedrawButtons() {
    SetActive("ButtonsContent", !_price.Type.empty());
    SetActive("ButtonSkip", !_confirmed);
    SetActive("ButtonOK", _confirmed);
}

void ProcessPanel::LateUpdate() {
    _timerRedraw.Tick();
    if (_confirmed && _building && IsOpen() && !GetLook().waits) Redraw();  // paid: don't offer that for another half second
    Follow();
}

Vec2 ProcessPanel::Place() const {
    if (_owner) return _owner->WorldPosition().xy();
    const BuildingView& view = _building->View;
    return (view.Host().WorldPosition() + view.CenterBottomObject).xy();
}

void ProcessPanel::Follow() {
    const Ref<Game> game = Game::Here();
    if (_building && game && game->CamController) Panel::PutAt(game->CamController->Eye().ToScreen(Place()), MoreOnTheRight());
}

void ProcessPanel::Tap() {
    if (!_building || _price.Type.empty()) return;
    if (!GetLook().waits) return Redraw();  // it has just ended, and the player has not agreed to pay for the next one
    if (!ProjectUtils::CheckIsCanBuy(_price)) return UIUtils::UseDialogBuyItem({_price}, {});
    if (_price.Amount > 0 && !UIUtils::IsMeant(_confirmed)) return RedrawButtons();
    _confirmed = true;  // also when it is free and needs no second tap
    Skip();
}
