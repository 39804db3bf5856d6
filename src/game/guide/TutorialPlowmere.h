#pragma once

#include <string>
#include <vector>

#include "engine/Names.h"
#include "game/core/TickTimer.h"
#include "game/core/TutorialBase.h"
#include "game/guide/Script.h"
#include "game/guide/View.h"

class ArrowAlert;
class InfoAlert;
struct E_ChangeMainConsum;
struct E_CompleteOrder;
struct E_DialogClose;
struct E_HarvestField;
struct E_OrderSkip;
struct E_ProduceSlot;
struct E_SeedField;
struct E_ToolAPElementRedraw;

// Leads a new player through his first days, by the script: says what is next, points at it, and goes on when it is done. Ten
// times a second it looks which part is open, decides what there is to show from what the player has before him (View.h), and
// changes what differs. So it may begin anew at any moment.
//
// Steps are kept by the server (Oneoff), parts on this device.
class TutorialPlowmere final : public TutorialBase {
 public:
    void Init() override;
    void LateUpdate() override { _timer.Tick(); }

    bool CheckBuyBuilding(const Net::Static::BuildData& kind, Cell& at) override;
    std::string_view NextToBuy() override { return OpenPart() ? OpenPart()->Buys : ""; }
    bool IsPaddlerReady(const Building& building) override;
    bool IsBlockShowFreeTry() override;
    bool IsBlockBoatPierIndicator() override { return (IsAt("pier_start") || IsAt("gifts")) && IsLeading(); }
    bool CanShowIndicatorOnLucas() override { return !IsAt("lucas"); }
    void CompleteTutorialStep(const std::string& step, bool skipped) override;
    void CompleteTutorialStepPart(std::int32_t part, bool silent) override;
    bool IsLeading() override;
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
            if (wish.Ends->IsMetBy(event)) _memory.Helps = false;
    }

 private:
    // ---- the way through the script
    void Check();
    static bool ArePeopleFirst();  // those of the valley have something to say
    bool MayGoOn() const;
    bool GoOn(const GuideStep& step);
    const GuidePart* NextPart(const GuideStep& step) const;
    const GuidePart* OpenPart() const { return CurrentTutorMapStep() ? NextPart(*CurrentTutorMapStep()) : nullptr; }
    bool IsAt(std::string_view step) const { return CurrentTutorMapStep() && CurrentTutorMapStep()->Id == step; }
    bool IsTime(const GuideStep& step) const;
    bool IsSkipped(const GuideStep& step) const;
    bool IsPointless(const GuideStep& step, const GuidePart& words) const;
    bool IsDone(const GuideStep& step, const GuidePart& part) const;
    bool IsOver(std::string_view step) const;
    void Finish(const GuideStep& step);
    const GuidePart* HelpMeanwhile(bool lacksCoins);
    void Reconcile();

    // ---- what is shown (Showing.cpp)
    void Show(const GuidePart* part);
    void Speak(const GuidePart& part);
    void Say(const GuidePart& part);
    void PointAt(Building* building);
    void Lead(Building& building, const GuidePart& part);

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
    void OnDialogClose(const E_DialogClose& event);

    // What he knows of this visit to the farm. All else he sees, or the server and the device remember it.
    struct {
        std::string_view Begun, Skipped;  // steps: the one that he has looked into, and the last that nobody needed
        double PausesUntil = -100;        // after a step, also for the server's answer; and after what came by itself
        bool Helps = false;               // he leads through a customer's wish while he waits
        Ref<Building> LedTo;              // where the view has gone for what is to be done now; null since his words
    } _memory;

    TickTimer _timer{100};
    Ref<ArrowUIAlert> _screenArrow;
    Ref<ArrowAlert> _mapArrow;
    Ref<InfoAlert> _bubble;
};
