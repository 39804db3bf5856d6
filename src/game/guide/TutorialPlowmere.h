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

// Leads new players through the script (Script.h): says what to do next, points at it, and goes on when it is done. Ten times a
// second it looks for the open part, decides what to show (View.h), and changes only what differs from what is shown. It
// computes all of this anew each time, so it can start again at any moment.
//
// Completed steps are stored on the server (Oneoff), completed parts on this device.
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

    // Completes the parts that this event ends.
    template <class Event>
    void Happened(const Event& event) {
        for (const GuideStep& step : GuideScript())
            for (const GuidePart& part : step.Parts)
                if (part.Ends && part.Ends->IsMetBy(event) && (!part.Ends->OnlyDuringStep || IsAt(step.Id)))
                    CompleteTutorialStepPart(part.Id, false);
        for (const GuidePart& task : GuideSideTasks())
            if (task.Ends->IsMetBy(event)) _memory.Helps = false;
    }

 private:
    // ---- the way through the script
    void Check();
    static bool IsConversationDue();  // NPCManager is about to open one, and the guide lets it go first
    bool MayGoOn() const;
    bool CompleteDoneParts(const GuideStep& step);
    const GuidePart* NextPart(const GuideStep& step) const;
    const GuidePart* OpenPart() const { return CurrentTutorMapStep() ? NextPart(*CurrentTutorMapStep()) : nullptr; }
    bool IsAt(std::string_view step) const { return CurrentTutorMapStep() && CurrentTutorMapStep()->Id == step; }
    bool IsTime(const GuideStep& step) const;
    bool IsSkipped(const GuideStep& step) const;
    bool IsPointless(const GuideStep& step, const GuidePart& phrase) const;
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
    void MoveCameraTo(Building& building, const GuidePart& part);

    // ---- events that don't end a part (Happenings.cpp)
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

    // State of this visit to the farm. Everything else is read from the farm, the server or the device.
    struct {
        std::string_view Begun, Skipped;  // steps: the one that was checked last, and the last one that was skipped
        // The guide is silent until then: after a step, while the server answers, and after windows that opened by themselves.
        double PausesUntil = -100;
        bool Helps = false;      // helps with one of GuideSideTasks while its own part has to wait
        Ref<Building> CameraAt;  // where the camera has gone for the current task; null after a phrase
    } _memory;

    TickTimer _timer{100};
    Ref<ArrowUIAlert> _screenArrow;
    Ref<ArrowAlert> _mapArrow;
    Ref<InfoAlert> _bubble;
};
