#include "game/seasons/SeasonStageElement.h"

#include "base/Lookup.h"
#include "base/StringUtils.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Templates.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/ProjectUtils.h"
#include "game/seasons/Seasons.h"
#include "game/seasons/ThemePart.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/static/Farm.h"
#include "records/static/Progress.h"
#include "rules/Days.h"
#include "rules/Tickets.h"

using namespace SeasonUtils;

// A reward of a stage. A tap takes it, or leads to the season pass if that is needed.
class SeasonRewardElement final : public DefaultElement {
 public:
    Callback<> Take;
    void OnClick() override { Take(); }
};

namespace {
void OfferPass() { DialogSeason_Open(DialogSeasonType::Pass); }
}  // namespace

void SeasonStageElement::Awake() { Host().Need<Button>("ButtonPassToo").OnClick.Listen(*this, OfferPass); }

void SeasonStageElement::Init(std::int64_t level, const Net::Static::SeasonData& season) {
    const auto* data = FindStageData(season, level);
    _level = level;
    _design = season.DesignId;
    _skipPrice = data ? data->TaskSkipPrice : 0;
    Host().SetActive(data);
    if (data) Redraw();
}

const SeasonStage* SeasonStageElement::Stage() const {
    const auto& season = MyFarm().player.Season;
    return season ? FindBy(season->Stages, &SeasonStage::Level, _level) : nullptr;
}

void SeasonStageElement::Redraw() {
    constexpr float kWidth = 140, kPresentWidth = 290;  // as wide as two cards and the gap between them
    const SeasonStage* stage = Stage();
    if (!stage) return Host().SetActive(false);
    const Farm farm = MyFarm();
    const Season& season = *farm.player.Season;
    const bool open = IsOpen(season, *stage, farm.now), present = _level == season.Stage + 1;
    _opens = season.StartTime + stage->StartDay * kDay;
    _countdown = nullptr;

    const float width = present ? kPresentWidth : kWidth;
    Host().Rect->SetWidth(width);
    if (auto* element = Host().Get<LayoutElement>()) element->Preferred.x = width;
    const std::string look = "seasons/" + _design;
    Host().Need<Image>("Card").SetSprite(look + (present ? "_stage_now" : stage->Completed ? "_stage" : "_stage_later"));
    Host().Need<Image>("Medal").SetSprite(look + (present || stage->Completed ? "_medal" : "_medal_grey"));
    Host().Need<Label>("Level").SetText(_level);
    Host().Need("Present").SetActive(present);
    Host().Need("ButtonPassToo").SetActive(IsPassOnOffer(BANK_DATA_SEASON_PASS));
    Host().Need("HasPass").SetActive(season.SeasonPass);
    ShowReward(true);
    ShowReward(false);
    if (stage->Completed)
        ShowDone();
    else if (!open)
        ShowLocked();
    else
        ShowTasks();
    Dress(Host(), _design);
}

void SeasonStageElement::ShowReward(bool ofPass) {
    const SeasonStage& stage = *Stage();
    const auto& rewards = ofPass ? stage.Xreward : stage.Reward;
    Object& place = Host().Need(ofPass ? "Pass" : "Free");
    place.SetActive(!rewards.empty());
    if (rewards.empty()) return;
    const auto& season = *MyFarm().player.Season;
    auto& cell = *place.Get<SeasonRewardElement>();
    cell.Init(rewards.front());
    cell.Take = nullptr;
    const bool taken = ofPass ? stage.Xrewarded : stage.Rewarded;
    if (IsRewardDue(season, stage, ofPass))
        cell.Take = Alive(this, [this, ofPass] { GetReward(ofPass); });
    else if (ofPass && !taken && IsPassOnOffer(BANK_DATA_SEASON_PASS))
        cell.Take = OfferPass;
    const bool locked = !stage.Completed || _level > season.Stage || !cell.Take;
    place.Need("Lock").SetActive(!taken && locked);
    place.Need("Glow").SetActive(!taken && !locked);
    place.Need("Sign").SetActive(taken);
}

Object& SeasonStageElement::MakeBody(const char* part) {
    Object& body = Host().Need("Body");
    body.DestroyChildren();
    return *Templates::Make(part, &body);
}

void SeasonStageElement::ShowDone() {
    const SeasonStage& stage = *Stage();
    const Season& season = *MyFarm().player.Season;
    const bool ahead = _level > season.Stage;
    const bool pass = IsRewardDue(season, stage, true), free = IsRewardDue(season, stage, false);
    const bool offer = !ahead && IsPassOnOffer(BANK_DATA_SEASON_PASS) && !stage.Xreward.empty();
    Object& body = MakeBody("StageDone");
    body.Need("ButtonGetPass").SetActive(pass);
    body.Need("ButtonGetFree").SetActive(free);
    body.Need("ButtonShowPass").SetActive(offer);
    const bool waits = pass || free;
    body.Need("Seal").SetActive(!ahead && !waits);
    body.Need("Text").SetActive(ahead || waits);
    body.Need<Label>("Text").SetKey(stage.Tasks.empty() ? "season.taskEmpty"
                                    : ahead             ? "season.rewardUnavailableByLevel"
                                                        : "season.rewardAvailable");
    body.Need<Button>("ButtonGetPass").OnClick.Listen(*this, [this] { GetReward(true); });
    body.Need<Button>("ButtonGetFree").OnClick.Listen(*this, [this] { GetReward(false); });
    body.Need<Button>("ButtonShowPass").OnClick.Listen(*this, OfferPass);
}

void SeasonStageElement::ShowLocked() {
    _countdown = &MakeBody("StageLocked").Need<Label>("Opens");
    UpdateTimer();
}

void SeasonStageElement::UpdateTimer() {
    if (!_countdown) return;
    const std::int64_t left = _opens - GameClock::Now();
    if (left > 0) return _countdown->SetText(ProjectUtils::ParseTimeGood(left));
    _countdown = nullptr;
    Redraw();
}

// The texts of the tasks are shown only for the current stage.
void SeasonStageElement::ShowTasks() {
    const SeasonStage& stage = *Stage();
    const bool present = _level == MyFarm().player.Season->Stage + 1;
    const bool ticket = ProjectUtils::GetTotalConsumAmount(TicketUtils::TicketSeasonTask) > 0;
    const bool skips = present && ProjectUtils::GetConstBool("seasonTaskSkipEnable") && (ticket || _skipPrice > 0);
    Object& rows = MakeBody("StageTasks");
    for (const auto& task : stage.Tasks) {
        Object& row = *Templates::Make(present ? "StageTask" : "StageTaskAhead", &rows);
        row.Name = task.TaskId;
        if (present)
            row.Need<Label>("Text").SetKey("task." + task.TaskId, {{"need", StringUtils::PrettyBigNumber(task.Amount)}});
        else
            row.Need<Label>("Text").SetKey("task.unknown");
        const bool done = task.Counter >= task.Amount;
        row.Need<Label>("Count").SetText(StringUtils::PrettyBigNumber(task.Counter) + "/" +
                                         StringUtils::PrettyBigNumber(task.Amount));
        row.Need<Image>("Fill").SetSprite(done ? "ui/progress_fill_green" : "ui/progress_fill");
        row.Need<Image>("Fill").Fill.amount = done ? 1 : float(std::max<std::int64_t>(0, task.Counter)) / float(task.Amount);
        if (!present) continue;
        row.Need("Done").SetActive(done);
        row.Need("ButtonSkip").SetActive(!done && skips);
        row.Need<Image>("Icon").SetSprite(ticket ? "icons/" + std::string(TicketUtils::TicketSeasonTask) : "icons/ruby");
        row.Need<Label>("Price").SetText(ticket ? 1 : _skipPrice);
        row.Need<Button>("ButtonSkip").OnClick.Listen(*this, [this, tid = task.Tid] { OpenBuyTask(tid, _skipPrice); });
    }
}

void SeasonStageElement::GetReward(bool ofPass) {
    if (const SeasonStage* stage = Stage())
        SeasonUtils::GetReward(*stage, ofPass, Host().Need(ofPass ? "Pass" : "Free").WorldPosition(), {});
}

BaseElement* SeasonStageElement::FindReward(std::string_view type) const {
    for (const char* place : {"Pass", "Free"}) {
        auto* cell = Host().Need(place).Get<DefaultElement>();
        const auto* build = cell->Build();
        if (Host().Need(place).ActiveSelf() && ((build && build->Id == type) || (cell->Product() && cell->Product()->Id == type)))
            return cell;
    }
    return nullptr;
}

template Component& AddNamed<SeasonRewardElement>(Object&);
template Component& AddNamed<SeasonStageElement>(Object&);
