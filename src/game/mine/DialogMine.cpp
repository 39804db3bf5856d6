#include <algorithm>
#include <cmath>

#include "base/EnumerableEx.h"
#include "base/Lookup.h"
#include "engine/Tween.h"
#include "engine/ui/ScrollRect.h"
#include "engine/ui/Templates.h"
#include "game/adverts/AdvertisingManager.h"
#include "game/core/DataStoreManager.h"
#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/Vibration.h"
#include "game/core/events/ResourceEvents.h"
#include "game/map/Act.h"
#include "game/map/BuildingUtils.h"
#include "game/mine/Mine.h"
#include "game/mine/MineBehaviour.h"
#include "game/mine/MineCell.h"
#include "game/services/AnalyticsManager.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/Dialog.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Sea.h"
#include "records/requests/Sea.h"

using namespace MineUtils;

// The mine's window: a tool begins a dig, each strike opens a cell, and at the end the player gets the rewards.
class DialogMine final : public Dialog {
 public:
    void Awake() override {
        for (std::int64_t id = 0; id < kCells; ++id) {
            Object& cell = *Templates::Make("MineCell", &Need("Cells"));
            const float side = 80, x = float(id % kWidth), y = float(id / kWidth);
            cell.Rect->SetAnchoredPosition({(x - 2.5f) * side, (2.5f - y) * side});
            _cells.push_back(cell.Get<MineCell>());
            _cells.back()->Init(id, [this, id] { MineCell_Click(id); });
        }
        for (std::size_t i = 0; i < kTools.size(); ++i) {
            auto& tool = ToolCell(i);
            tool.SetGoToProduceProduct(false);
            tool.Click = [this, i] { Start_Click(kTools[i]); };
        }
        OnClick("ButtonEnd", [this] { End_Click(); });
        SetActive("Information", false);
    }
    void OnEnable() override {
        EventManager::AddListener<E_ChangeTotalConsum, &DialogMine::ShowTools>(this, WhileShown);
        SetActive("Information", false);
        for (MineCell* cell : _cells) cell->Reset(false);
        RefreshContent(true);
    }

 private:
    static const Mine& Field() { return *MyFarm().player.Mine; }
    static MineBehaviour* Behaviour() { return BuildingUtils::GetBehaviourByBuildingType<MineBehaviour>("mine"); }
    DefaultElement& ToolCell(std::size_t index) const { return Need<DefaultElement>("StartElement" + std::to_string(index + 1)); }

    void Start_Click(const Tool& tool) {
        if (auto* mine = Field().Started ? nullptr : Behaviour())
            mine->AddTry(tool, Alive(this, [this] { RefreshContent(false); }));
    }
    void End_Click() {
        const Callback<> close = StillOpen(this, [this] { Close(); });
        if (auto* mine = Behaviour())
            mine->Complete(Alive(this, [this, close](bool done) {
                if (!done) return;
                for (MineCell* cell : _cells) cell->Reset(true);
                RefreshContent(false);
                close();
            }));
    }

    void RefreshContent(bool nowOpened);
    void ShowTries();
    void ShowTools();
    void ShowRewards(bool nowOpened);

    void MineCell_Click(std::int64_t id);
    void CellOpened(MineCell& cell);
    void Explode(const MineCell& cell);
    void Reveal(const MineCell& from);
    void ShowInformation(std::string_view key, const MineCell& above, bool red);

    static bool CanShowAdv() { return AdvertisingManager::CanShowAdv() && !Requests::MineAdd{"adv", true}.May(MyFarm()); }
    void OfferAdvert(MineCell& last);
    void ShowAds(const Callback<bool>& ended);

    std::vector<MineCell*> _cells;
};

// ---- contents

void DialogMine::RefreshContent(bool nowOpened) {
    const Mine& mine = Field();
    const bool bombed = HaveOpenedBomb(mine), over = IsOver(mine);
    SetActive("TextSelectTool", !mine.Started);
    SetActive("TextGameoverBomb", over && bombed);
    SetActive("TextGameoverOutoftry", over && !bombed);
    SetActive("TextTryCount", mine.Started && !over);
    SetActive("ButtonEnd", over);
    const auto powder = [&](const auto& cell) { return cell.IsOpen && IsBesideBomb(mine, cell.Id); };
    // The powder is explained only as long as one cell has it.
    SetActive("PowderHint", mine.Started && !over && std::ranges::count_if(mine.Slots, powder) == 1);
    ShowTries();
    ShowTools();
    ShowRewards(nowOpened);
    for (MineCell* cell : _cells) cell->Refresh();
}

void DialogMine::ShowTries() {
    SetText("TextTryCount", [count = std::to_string(Field().Attempts)] {
        return LocalizeManager::Get("mine.left") + " " + LocalizeManager::Get("mine.attempts", {{"count", count}});
    });
}

void DialogMine::ShowTools() {
    const bool started = Field().Started;
    for (std::size_t i = 0; i < kTools.size(); ++i) {
        const Consum price{std::string(kTools[i].product), 1};
        const std::int64_t owned = std::max<std::int64_t>(0, ProjectUtils::GetTotalConsumAmount(price.Type));
        DefaultElement& tool = ToolCell(i);
        tool.Init(price, std::to_string(owned) + "/1");
        tool.TextCount->SetColors(started ? "amount" : owned < 1 ? "amountBad" : "amount");
        tool.Effect->Factor = started ? 1 : 0;
        const std::int64_t strikes = ProjectUtils::GetConstLong(kTools[i].attempts);
        tool.Host().Need<Label>("Strikes").SetKey("mine.attempts", {{"count", std::to_string(strikes)}});
    }
}

// Lists the finds in the order in which the player has found them.
void DialogMine::ShowRewards(bool nowOpened) {
    const auto* store = DataStoreManager::Instance().Data();
    std::vector<const Net::AuthResponse::MineSlot*> found;
    for (const auto& cell : Field().Slots)
        if (cell.IsOpen && cell.Type != kBomb && cell.Type != kEmpty) found.push_back(&cell);
    std::ranges::stable_sort(found, {}, [&](const auto* cell) { return ValueOf(store->MineOpenCellTime, cell->Id); });
    SetActive("EmptyRewardsList", found.empty());
    SetKey("EmptyRewardsList", IsOver(Field()) ? "window.DialogMine.nothing" : "ui.finds");
    SetKey("ButtonEnd", found.empty() ? "ui.close" : "ui.take");
    Need("ButtonEnd").Need("Icon").SetActive(!found.empty());
    Object& list = Need("Rewards").Need("Content");
    while (list.Children().size() < found.size())
        Templates::Make("RewardCell", &list)->Get<DefaultElement>()->SetGoToProduceProduct(false);
    for (std::size_t i = 0; i < list.Children().size(); ++i)
        if (i < found.size())
            list.Children()[i]->Get<DefaultElement>()->Init({found[i]->Type, found[i]->Amount});
        else
            list.Children()[i]->SetActive(false);
    auto* scroll = Need("Rewards").Get<ScrollRect>();
    Invoke("to the end", 0, [scroll, nowOpened] {
        Tweens::Kill(*scroll);
        if (nowOpened) return scroll->SetShare({0, 0});
        ValueTo(*scroll, scroll->Share().y, 0, 0.3f, [scroll](float y) { scroll->SetShare({0, y}); });
    });
}

void DialogMine::ShowInformation(std::string_view key, const MineCell& above, bool red) {
    constexpr float kStays = 1.5f, kRises = 70, kFades = 1;
    Object& text = Need("Information");
    Tweens::Kill(text);
    CancelInvoke("fade");
    SetKey("InformationText", key);
    TextOf("InformationText").SetColors(red ? "priceBad" : "whiteDefault");
    text.Get<CanvasGroup>()->Alpha = 1;
    text.SetActive(true);
    UIUtils::UpdateLayout(&text);
    const float room = std::max(0.f, (Need("Field").Rect->Local().w - text.Rect->Local().w) / 2);
    const Vec2 cell = above.Host().Rect->AnchoredPosition(), place{std::clamp(cell.x, -room, room), cell.y + 62};
    text.Rect->SetAnchoredPosition(place);
    Invoke("fade", kStays, [&text, place] {
        ValueTo(text, 0, 1, kFades, [&text, place](float done) {
            text.Rect->SetAnchoredPosition(place + Vec2{0, kRises * done});
            text.Get<CanvasGroup>()->Alpha = 1 - done;
        }).OnComplete([&text] { text.SetActive(false); });
    });
}

// ---- strikes

void DialogMine::MineCell_Click(std::int64_t id) {
    MineCell& cell = *_cells[std::size_t(id)];
    const Mine& mine = Field();
    auto* behaviour = Behaviour();
    if (!behaviour || std::ssize(mine.Slots) != kCells) return;
    if (IsAsked(Requests::MineOpen::kMethod.Alone)) return;  // hints belong to a strike, and only one can be under way
    if (!mine.Started) return ShowInformation("mine.startHint", cell, false);
    if (Requests::MineOpen{id}.May(MyFarm())) return;
    if (IsBesideBomb(mine, id)) {
        ShowInformation("mine.danger", cell, true);
        for (const std::int64_t near : GetNearest(id)) _cells[std::size_t(near)]->Shake();
    }
    cell.Wait(true);
    behaviour->OpenCell(id, Alive(this, [this, &cell](bool done) { done ? CellOpened(cell) : cell.Wait(false); }));
}

void DialogMine::CellOpened(MineCell& cell) {
    if (IsClose() || IsCloseProcessing()) return;  // the player sees the result when the window opens again
    Vibration::VibrateShort();
    UIUtils::PlayOneShot("stone");
    cell.Open();
    const Mine& mine = Field();
    if (HaveOpenedBomb(mine)) {
        Explode(cell);
        Reveal(cell);
    } else if (IsOver(mine)) {
        // "advMineProb" is the probability that no advert is offered.
        if (ProjectUtils::GetConstDouble("advMineProb") <= EnumerableEx::SharedDice().Share() && CanShowAdv())
            return OfferAdvert(cell);
        Reveal(cell);
    }
    RefreshContent(false);
}

void DialogMine::Explode(const MineCell& cell) {
    UIUtils::PlayOneShot("explosion");
    Vibration::VibrateShort();
    ShowInformation("mine.falled", cell, true);
    Object &field = Need("Shaken"), &flash = Need("Flash");
    flash.Rect->SetAnchoredPosition(cell.Host().Rect->AnchoredPosition());
    flash.SetActive(true);
    ValueTo(field, 1, 0, 0.7f,
            [&](float left) {
                field.Rect->SetAnchoredPosition(Vec2{std::sin(left * 40), std::cos(left * 33)} * (14 * left));
                flash.SetScale(1.5f - left);
                flash.Get<CanvasGroup>()->Alpha = left;
            })
        .SetEase(Ease::Linear)
        .OnComplete([&flash] { flash.SetActive(false); });
}

// The dig is over: opens all cells that are still closed, the nearest first.
void DialogMine::Reveal(const MineCell& from) {
    for (MineCell* cell : _cells) {
        if (Field().Slots[std::size_t(cell->Id())].IsOpen) continue;
        const Vec2 way = cell->Host().Rect->AnchoredPosition() - from.Host().Rect->AnchoredPosition();
        cell->Open(0.1f + way.Length() / 1200);
    }
}

// ---- more strikes for an advert

void DialogMine::OfferAdvert(MineCell& last) {
    SetActive("TextTryCount", false);
    ConfirmAdsMine(Alive(this, [this, &last](bool wanted) {
        const Callback<bool> ended = Alive(this, [this, &last](bool added) {
            if (!added) Reveal(last);
            RefreshContent(false);
        });
        wanted ? ShowAds(ended) : ended(false);
    }));
}

void DialogMine::ShowAds(const Callback<bool>& ended) {
    const Ref<MineBehaviour> mine = Behaviour();
    if (!mine || !CanShowAdv()) return ended(false);
    AdvertisingManager::Instance()->TryShowRewardedIfReady(
        [kind = mine->StaticData()] { AnalyticsManager::Advertising(ActionGroup::mining, ActionName::add_try, kind); },
        [mine, ended](bool watched) {
            if (watched && mine) return mine->AddAdvTry(ended);
            ended(false);
        });
}

template Component& AddNamed<DialogMine>(Object&);
