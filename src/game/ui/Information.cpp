#include "base/StringUtils.h"
#include "engine/Device.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/Global.h"
#include "game/core/LocalizeManager.h"
#include "game/core/events/AppEvents.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "rules/PlayerIds.h"

// The small line with the version and the number of the farm. A tap copies the ids that the support asks for.
class Information final : public Component {
 public:
    void Start() override {
        RefreshVersion();
        EventManager::AddListener<E_LocalizeChange, &Information::RefreshVersion>(this);
        EventManager::AddListener<E_StaticDataLoaded, &Information::RefreshVersion>(this);
        EventManager::AddListener<E_FullDataLoaded, &Information::RefreshVersion>(this);
        Get<Button>()->OnClick.Listen(*this, [this] { OnClientID_Click(); });
    }

 private:
    static std::string ShortId() {
        const Global* global = Global::Instance();
        return global && global->MyProfile ? ProjectUtils::GetShortStringID(global->MyProfile->ShortUid) : "";
    }
    void RefreshVersion() {
        const auto& app = Objects::Factory::Instance().AppData;
        std::string text =
            StringUtils::ToUpperFirst(LocalizeManager::Get("version")) + ": <b>" + app.version + "</b>_" + app.number;
        if (const std::string id = ShortId(); !id.empty()) text += " (SID: '<b>" + id + "</b>')";
        GetInChildren<Label>()->SetText(text);
    }
    void OnClientID_Click() {
        const Global* global = Global::Instance();
        if (!global->MyProfile) return;
        DebugX::LogWarning("OnClientID_Click (SID: '" + ShortId() + "')");
        Device::SetClipboard("(SID: '" + ShortId() + "' UID: '" + global->MyProfile->Uid + "')");
    }
};

template Component& AddNamed<Information>(Object&);
