#include "game/progress/DailyBonusManager.h"

#include "game/core/EventManager.h"
#include "game/core/GameFarm.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/AppEvents.h"
#include "game/core/events/ResourceEvents.h"
#include "game/net/Operation.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/Progress.h"
#include "records/requests/Progress.h"
#include "rules/Daily.h"

void DailyBonusManager::ShowOnStart() {
    if (!DailyBonusUtils::IsPresentDue(MyFarm()) || Session::OnFriendFarm()) return;
    DialogSystem::ToQueue("DialogDailyBonus", [](Dialog& dialog) {
        if (DailyBonusUtils::IsPresentDue(MyFarm())) dialog.Open();
    });
}

void DailyBonusManager::Start() {
    EventManager::AddListener<E_StartNewDayOnline, &DailyBonusManager::OnNewDay>(this);
    EventManager::AddListener<E_ChangeLevel, &DailyBonusManager::OnChangeLevel>(this);
}

void DailyBonusManager::OnChangeLevel() {
    const Farm farm = MyFarm();
    const bool begins = farm.player.Level == ProjectUtils::GetConstLong(farm, "dailyBonusMinLevel");
    if (!begins || !DailyBonusUtils::IsEnabled(farm) || !farm.player.DailyBonus->Rewards.empty()) return;
    SendOperation(Requests::DailyBonusOnLevelUp{}, [](Net::AuthResponse::DailyBonus& calendar) {
        MyFarm().player.DailyBonus = std::move(calendar);
        ShowOnStart();
    });
}

template Component& AddNamed<DailyBonusManager>(Object&);
