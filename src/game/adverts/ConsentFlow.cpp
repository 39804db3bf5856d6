#include "game/adverts/ConsentFlow.h"

#include "game/core/DataStoreManager.h"
#include "game/core/Global.h"
#include "platform/ConsentService.h"

std::shared_ptr<ConsentFlow::Result> ConsentFlow::Run() {
    static std::weak_ptr<Result> running;
    if (auto result = running.lock(); result && !result->IsDone) return result;
    auto result = std::make_shared<Result>();
    running = result;

    auto& store = DataStoreManager::Instance();
    if (!store.IsNewOptions() && !store.Options().ConsentFlowShowed) ConsentService::Reset();
    auto end = [result](const std::string& error) {
        const auto status = ConsentService::ConsentStatus();
        EEA = status == ConsentService::Status::Required || status == ConsentService::Status::Obtained;
        auto& store = DataStoreManager::Instance();
        store.Options().ConsentFlowShowed = true;
        store.OptionsSave();
        if (!error.empty()) DebugX::LogWarning("Consent: " + error);
        result->MayRequestAds = error.empty() && ConsentService::CanRequestAds();
        result->IsDone = true;
    };
    Global& global = *Global::Instance();
    ConsentService::RequestUpdate(global, [&global, end](const std::string& error) {
        if (!error.empty()) return end(error);
        ConsentService::ShowFormIfRequired(global, end);
    });
    return result;
}
