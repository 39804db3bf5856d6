#include "engine/ui/ScrollRect.h"
#include "engine/ui/Templates.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/greenhouse/GreenhouseTexts.h"
#include "game/greenhouse/GreenhouseWindow.h"
#include "game/ui/PanelProductDescription.h"
#include "game/ui/WindowClass.h"
#include "records/static/Static.h"

namespace {

namespace Log = GreenhouseUtils::VegetableLogType;
using Entry = Net::AuthResponse::VegetablesLog;

struct Told {
    Sprite icon;
    std::string text;
};

// Returns no text for an event or an answer that the configuration no longer has.
Told Tell(const Entry& entry) {
    const auto& factory = Objects::Factory::Instance();
    const auto words = [&](const std::string& name, const std::string& value) {
        return LocalizeManager::Get("greenhouse.logs." + entry.Type, {{"name", name}, {"value", value}});
    };
    if (entry.Type == Log::kPlayerEvent || entry.Type == Log::kWorkerEvent) {
        const auto* event = MyFarm().config.FindEvent(entry.EventId);
        const auto* answer = event ? GreenhouseUtils::AnswerOf(*event, entry.Option) : nullptr;
        if (!answer) return {};
        std::string results;
        for (const auto& result : answer->Results)
            results += (results.empty() ? "" : ", ") + GreenhouseUtils::InSentence(GreenhouseUtils::GetTooltipEvent(result));
        return {factory.GetVegetableIcon(entry.Type == Log::kWorkerEvent ? "worker.events" : event->Group),
                words(LocalizeManager::Get("greenhouse.event." + event->Id), results)};
    }
    if (entry.Type == Log::kBooster)
        return {factory.GetIcon(entry.BoosterType),
                words(LocalizeManager::Get("products." + entry.BoosterType + ".name"),
                      GreenhouseUtils::InSentence(PanelProductDescription::HintOf(entry.BoosterType)))};
    const std::string weight = GreenhouseUtils::ParseWeight(double(entry.WeightDelta));
    if (entry.Type == Log::kFriendHelp) return {factory.GetIcon("water"), words(EscapeTags(entry.FriendName), weight)};
    if (entry.Type == Log::kOfflineGrow) return {factory.GetVegetableIcon("vegetable.weight"), words("", weight)};
    return {};
}

}  // namespace

// The log: what has happened to the vegetable since it was planted.
class DialogGreenhouseLog final : public GreenhouseWindow {
 public:
    void Awake() override {
        OnStartShow.Listen(*this, [this] { ShowLog(false); });
        OnShow.Listen(*this, [this] { ShowLog(true); });
    }

    void Activate(GreenhouseBehaviour& greenhouse) {
        if (!greenhouse.Vegetable()) return;
        _greenhouseBehaviour = greenhouse;
        Object& content = Need("Entries").Need("Content");
        content.DestroyChildren();
        for (const Entry& entry : greenhouse.Greenhouse()->Logs) {
            const Told told = Tell(entry);
            if (told.text.empty()) continue;
            Object* row = Templates::Make("GreenhouseLogElement", &content);
            row->Need<Image>("Icon").SetSprite(told.icon);
            row->Need<Label>("Text").SetText([entry] { return Tell(entry).text; });
        }
        SetActive("NoEntries", greenhouse.Greenhouse()->Logs.empty());
        Open();
        Invoke("latest", 0, [this] { Need<ScrollRect>("Entries").SetShare({0, 0}); });
    }

 private:
    // The log appears once the window has opened.
    void ShowLog(bool shown) {
        Need<CanvasGroup>("Log").Alpha = shown ? 1 : 0;
        SetActive("WaitResponse", !shown);
    }
};

void OpenLog(GreenhouseBehaviour& greenhouse) {
    if (auto* dialog = DialogSystem::Get<DialogGreenhouseLog>()) dialog->Activate(greenhouse);
}

template Component& AddNamed<DialogGreenhouseLog>(Object&);
