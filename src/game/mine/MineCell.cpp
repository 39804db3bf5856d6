#include "game/mine/MineCell.h"

#include <algorithm>

#include "base/EnumerableEx.h"
#include "base/StringUtils.h"
#include "engine/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Figure.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Sea.h"
#include "rules/Mine.h"

void MineCell::Init(std::int64_t id, Callback<> click) {
    _id = id;
    Host().Name = "Cell" + std::to_string(id);
    Host().Get<Button>()->OnClick.Listen(*this, [click] { click(); });
    _powder = &Host().Need("Powder");
    _reward = &Host().Need("Reward");
    _waitingSign = &Host().Need("Waits");
    _stone = &Host().Need<Figure>("Stone");
    Reset(true);
}

void MineCell::Reset(bool anotherStone) {
    CancelInvokes();
    Tweens::Kill(*_reward);
    _bursting = _leaving = false;
    if (anotherStone) {  // so that the stones look different
        auto& dice = EnumerableEx::SharedDice();
        _stone->SetSkin("stone" + std::to_string(dice.Between(1, 4)));
        _stone->Host().SetTurn(float(dice.Between(-18, 18)));
        _stone->Host().SetScale(float(dice.Between(108, 126)) / 100);
    }
    _stone->Play("stand");
    Wait(false);
    Refresh();
}

void MineCell::Refresh() {
    const auto& mine = *MyFarm().player.Mine;
    const auto cell = std::ranges::find(mine.Slots, _id, &Net::AuthResponse::MineSlot::Id);
    const bool known = cell != mine.Slots.end();
    const bool bomb = known && cell->Type == MineUtils::kBomb, empty = !known || cell->Type == MineUtils::kEmpty;
    _reward->Need<Image>("Icon").SetSprite(bomb ? "icons/bomb" : empty ? "" : ProjectUtils::GetProductIconById(cell->Type));
    _reward->Need<Label>("Count").SetText(bomb || empty || cell->Amount == 1 ? "" : StringUtils::PrettyBigNumber(cell->Amount));

    const bool closed = !known || !cell->IsOpen;
    const bool over = MineUtils::IsOver(mine);  // then the missed rewards are shown
    _powder->SetActive(known && !closed && !over && MineUtils::IsBesideBomb(mine, _id));
    _stone->Host().SetActive(_bursting || (closed && !over));
    _reward->SetActive(!empty && (_leaving || (over && (closed || bomb))));
    if (!_leaving) _reward->SetScale(1);
}

void MineCell::Open(float delay) {
    Wait(false);
    _bursting = true;
    if (delay > 0)
        Invoke("burst", delay, [this] { Burst(); });
    else
        Burst();
}

void MineCell::Burst() {
    const auto& cells = MyFarm().player.Mine->Slots;
    const auto cell = std::ranges::find(cells, _id, &Net::AuthResponse::MineSlot::Id);
    _leaving = cell != cells.end() && cell->IsOpen && cell->Type != MineUtils::kBomb;
    Refresh();
    Host().SetAsLastSibling();  // so that its splinters are drawn over the other cells
    _stone->Play("blow", [this] {
        _bursting = false;
        _stone->Stop();
        Refresh();
        if (_leaving) Invoke("leave", 0.3f, [this] { Leave(); });
    });
}

void MineCell::Leave() {
    ScaleTo(*_reward, 0, 0.5f).SetEase(Ease::InBack).OnComplete([this] {
        _leaving = false;
        Refresh();
    });
}

void MineCell::Shake() {
    if (!_bursting && _stone->Host().ActiveSelf()) _stone->Play("shake");
}

void MineCell::Wait(bool waits) {
    constexpr float kPatience = 0.5f;  // seconds
    CancelInvoke("wait");
    _waitingSign->SetActive(false);
    if (!waits) return;
    Invoke("wait", kPatience, [this] { _waitingSign->SetActive(true); });
}

template Component& AddNamed<MineCell>(Object&);
