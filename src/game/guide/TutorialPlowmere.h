#pragma once

#include <string>
#include <vector>

#include "engine/Names.h"
#include "game/core/TickTimer.h"
#include "game/core/TutorialBase.h"
#include "game/guide/Script.h"

class ArrowAlert;
class InfoAlert;
struct E_ChangeMainConsum;
struct E_CompleteOrder;
struct E_DialogOpen;
struct E_DialogClose;
struct E_HarvestField;
struct E_OrderSkip;
struct E_ProduceSlot;
struct E_SeedField;
struct E_ToolAPElementRedraw;

// Leads a new player through his first days, by the script: says what is next, points at it, and goes on when it is done. What
// it shows follows from the farm and from the parts that are behind the player, so it may begin anew at any moment.
//
// Steps are kept by the server (Oneoff), parts on this device.
class TutorialPlowmere final : public TutorialBase {
 public:
    void Init() override;
    void LateUpdate() override;

    bool CheckBuyBuilding(const Net::Static::BuildData& kind, Cell& at) override;
    bool IsPaddlerReady(const Building& building) override;
    bool IsBlockShowFreeTry() override;
    bool IsBlockBoatPierIndicator() override { return IsAt("pier_start") || IsAt("gifts"); }
    bool CanShowIndicatorOnLucas() override { return !IsAt("lucas"); }
    void CompleteTutorialStep(const std::string& step, bool skipped) override;
    void CompleteTutorialStepPart(std::int32_t part, bool silent) override;
    bool IsLeading() override { return OpenPart() && !OpenPart()->IsPassive(); }
    bool IsShowedArrowUI() const override { return _screenArrow && _screenArrow->IsShown(); }

    const GuideStep* CurrentTutorMapStep() const;  // null when all are done, and on a friend's farm
    bool IsCompleteTutorialStep(std::string_view step) const;
    bool IsCompleteTutorialStepPart(std::int32_t part) const;

    // Ends the parts that wait for this (Ends in Script.cpp).
    template <class Event>
    void Happened(const Event& event) {
        for (const GuideStep& step : GuideScript())
            for (const GuidePart& part : step.Parts)
                if (part.Ends && part.Ends->IsMetBy(event) && (!part.Ends->OnlyNow || IsAt(step.Id)))
                    CompleteTutorialStepPart(part.Id, false);
        for (const GuidePart& wish : GuideWishes())
            if (wish.Ends->IsMetBy(event)) Helped();
    }

 private:
    // ---- the way through the script
    void Check();
    const GuidePart* NextPart(const GuideStep& step);
    const GuidePart* OpenPart() { return CurrentTutorMapStep() ? NextPart(*CurrentTutorMapStep()) : nullptr; }
    bool IsSkipped(const GuideStep& step);
    bool IsPointless(const GuideStep& step, std::size_t words) const;
    bool IsDone(const GuideStep& step, const GuidePart& part) const;
    bool IsOver(std::string_view step) const;
    bool HasNothingLeft(const GuidePart& part);
    void Finish(const GuideStep& step);
    const GuidePart* HelpMeanwhile();
    void Helped();
    void Reconcile();
    bool IsAt(std::string_view step) const { return CurrentTutorMapStep() && CurrentTutorMapStep()->Id == step; }

    // ---- what is shown (Showing.cpp)
    Building* PlaceOf(const GuidePart& part) const;  // null when there is none
    bool IsToSeePrice(const GuidePart& part) const;
    bool IsLevelComing();
    void Show(const GuidePart& part);
    void Say(const GuidePart& part);
    void ShowHint(const GuidePart& part);
    void LookAt(const GuidePart& part);  // above the words, where there are any
    void LeadBack(const GuidePart& wait);
    void MakeRoom(const GuidePart& part);
    void PointAt(const GuidePart* part);
    void PointOnMap(const GuidePart* part);
    Object* NextPress(const GuidePart& part, ArrowSide& side) const;
    Object* WayOut();
    void ArrowToBuilding(Building* building);
    void Follow(Building& building);

    // ---- what the player does, beside what ends a part (Happenings.cpp)
    void Listen();
    void OnNextStep(const E_DialogTutorialAlfredNextStep& event);
    void OnHarvest(const E_HarvestField& event);
    void OnSeed(const E_SeedField& event);
    void OnProduce(const E_ProduceSlot& event);
    void OnConsum(const E_ChangeMainConsum& event);
    void OnOrder(const E_CompleteOrder& event);
    void OnSkipOrder(const E_OrderSkip& event);
    void OnTool(const E_ToolAPElementRedraw& event);
    void OnDialogOpen(const E_DialogOpen& event);
    void OnDialogClose(const E_DialogClose& event);

    static constexpr double kPatience = 12;  // seconds without a touch, until whoever could do something is led
    TickTimer _timer{100};
    std::vector<std::string_view> _looked, _skipped, _sent;  // steps: begun in this scene, not needed, on their way
    // Parts: whose words or hint wait for their turn, which were said and hinted last, where the camera has been, whose price the
    // player has seen.
    std::int32_t _queued = -1, _said = -1, _hinted = -1, _begun = -1, _priced = -1;
    bool _helps = false, _hadTask = false;
    bool _panelIsOld = false;  // it was open before the arrow came
    double _beganAt = 0, _touchedAt = 0, _toldAt = -100, _wrongSince = 0, _restUntil = 0, _lostSince = -1, _coveredSince = 0,
           _levelDueSince = -1;

    Ref<ArrowUIAlert> _screenArrow;
    Ref<ArrowAlert> _mapArrow;
    Ref<Building> _pointedAt, _ledTo;
    Ref<Object> _wrongWindow;
    Ref<InfoAlert> _bubble;
};
