#include "game/friends/DialogGiftMail.h"

#include <algorithm>

#include "base/Lookup.h"
#include "engine/draw/TextLayout.h"
#include "engine/ui/ScrollRect.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/TickTimer.h"
#include "game/friends/MessageUtils.h"
#include "game/map/BuildingMover.h"
#include "game/map/Game.h"
#include "game/seasons/Seasons.h"
#include "game/ui/DefaultElement.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/WindowClass.h"
#include "records/Player.h"
#include "records/static/Progress.h"
#include "records/static/Static.h"
#include "rules/PlayerIds.h"

using MessageUtils::EGiftMailState;

// The window of a letter with gifts. When it closes, the next letter opens.
class DialogGiftMail final : public Dialog {
 public:
    void Awake() override {
        OnClick("ButtonTake", [this] { GetReward_Click(); });
        _oneSecondTimer.Add<&DialogGiftMail::ShowTime>(this);
    }
    void OnEnable() override { _oneSecondTimer.Start(); }
    void Update() override { _oneSecondTimer.Tick(); }

    bool Activate(const MessageUtils::Letter& letter) {
        const EGiftMailState state = MessageUtils::GetState(*letter);
        const auto goods = MessageUtils::GetGoods(*letter);
        const auto* season = state == EGiftMailState::SEASON_PASS_GIFT ? FindSeason(*letter) : nullptr;
        if (state == EGiftMailState::SEASON_PASS_GIFT ? !season : goods.empty()) return false;
        _giftMail = letter;
        _state = state;
        _waitResponse = false;
        SetText("Text", [letter, state] { return Tell(*letter, state); });
        SetActive("ButtonClose", state == EGiftMailState::DEFAULT);
        Object& row = Need("Rewards").Need("Content");
        row.DestroyChildren();
        for (const auto& one : goods) Templates::Make("RewardCell", &row)->Get<DefaultElement>()->Init(one);
        Need<ScrollRect>("Rewards").SetShare({});
        SetActive("SeasonLogo", season);
        if (season) SetSprite("SeasonLogo", Objects::Factory::Instance().GetSeasonLogo(season->DesignId + "_shop").Id());
        ShowTime();
        Open();
        return true;
    }

    using Dialog::Close;
    void Close() override {
        Dialog::Close();
        // If a decoration from this letter is to be placed, that comes first, and no other letter opens.
        if (_placed.empty()) return MessageUtils::ShowNextMail(_giftMail);
        const auto* kind = MyFarm().config.FindBuild(std::exchange(_placed, {}));
        if (const Ref<Game> game = Game::Here(); kind && game && game->Mover) game->Mover->TryBuyBuilding(*kind);
    }

 private:
    static const Net::Static::SeasonData* FindSeason(const Net::AuthResponse::GiftMail& letter) {
        for (const auto& season : MyFarm().config.SeasonDatas)
            if (season.Id == FirstOf(letter.GiftMailRewards).SeasonId) return &season;
        return nullptr;
    }

    static std::string GiverOf(const Net::AuthResponse::GiftMailReward& gift) {
        return EscapeTags(ProjectUtils::GetUserName(gift.ShortUid, gift.Name));
    }

    static std::string Tell(const Net::AuthResponse::GiftMail& letter, EGiftMailState state) {
        const auto& first = FirstOf(letter.GiftMailRewards);
        const std::string giver = GiverOf(first);
        switch (state) {
            case EGiftMailState::VEG_LOCAL_REWARD: return LocalizeManager::Get("greenhouse.mail.vegLocalReward");
            case EGiftMailState::VEG_SEASON_REWARD: return LocalizeManager::Get("greenhouse.mail.vegSeasonReward");
            case EGiftMailState::SEASON_PASS_GIFT:
                return LocalizeManager::Get("giftMail.messages.gotSeason", {{"friend", giver}});
            case EGiftMailState::DECOR_GIFT:
                return LocalizeManager::Get(
                    "giftMail.messages.gotDecor",
                    {{"friend", giver}, {"building", LocalizeManager::Get("builds." + first.Gift->Type)}});
            case EGiftMailState::SEASON_PASS_TICKET:
                return first.ShortUid == MyFarm().player.ShortUid ? LocalizeManager::Get(letter.MessageKey)
                                                                  : LocalizeManager::Get(letter.MessageKey, {{"friend", giver}});
            case EGiftMailState::DEFAULT: break;
        }
        return MessageUtils::IsFromMakers(letter) ? TellOfMakers(letter) : TellGivers(letter);
    }

    static std::string TellOfMakers(const Net::AuthResponse::GiftMail& letter) {
        const bool isKnown = !letter.MessageKey.empty() && LocalizeManager::Has(letter.MessageKey);
        return LocalizeManager::Get(isKnown ? letter.MessageKey : "admin.gift.text");
    }
    static std::string TellGivers(const Net::AuthResponse::GiftMail& letter) {
        constexpr std::size_t kNamed = 5;
        auto gifts = letter.GiftMailRewards;
        std::erase_if(gifts, [](const auto& reward) { return !reward.Gift; });
        std::stable_sort(gifts.begin(), gifts.end(),
                         [](const auto& a, const auto& b) { return a.Gift->Amount < b.Gift->Amount; });
        std::vector<std::string> names;
        for (const auto& gift : gifts)
            if (const std::string name = GiverOf(gift); !Contains(names, name)) names.push_back(name);
        std::string players;
        for (std::size_t i = 0; i < std::min(kNamed, names.size()); ++i) players += (i ? ", " : "") + names[i];
        std::string text =
            LocalizeManager::Get("reward.description", {{"count", std::to_string(names.size())}, {"players", players}});
        return names.size() > kNamed ? text + " " + LocalizeManager::Get("giftMail.userList.others") : text;
    }

    void ShowTime() {
        if (!_giftMail) return;
        const bool expired = ProjectUtils::IsExpired(_giftMail->ExpirationTimer);
        SetActive("Expired", expired);
        SetActive("Timer", !expired && _giftMail->ExpirationTimer.Duration > 0);
        SetText("Time", ProjectUtils::ParseTimeGood(ProjectUtils::Remaining(_giftMail->ExpirationTimer)));
    }

    void GetReward_Click() {
        if (std::exchange(_waitResponse, true)) return;
        MessageUtils::GetGiftFromMail(_giftMail, StillOpen(this, [this] { Taken(); }), StillOpen(this, [this] { Close(); }));
    }
    void Taken() {
        const auto goods = MessageUtils::GetGoods(*_giftMail);
        if (_state == EGiftMailState::DECOR_GIFT && !goods.empty()) _placed = goods.front().Type;
        if (_state == EGiftMailState::SEASON_PASS_GIFT && SeasonUtils::IsPlayerSeasonActive(MyFarm()))
            SeasonUtils::DialogSeason_Open(SeasonUtils::DialogSeasonType::Level);
        Close();
    }

    MessageUtils::Letter _giftMail;
    EGiftMailState _state = EGiftMailState::DEFAULT;
    std::string _placed;  // the decoration that is to be placed next
    TickTimer _oneSecondTimer{1000};
    bool _waitResponse = false;
};

bool ShowGiftMail(const MessageUtils::Letter& letter) {
    auto* dialog = DialogSystem::Get<DialogGiftMail>();
    return dialog && dialog->Activate(letter);
}

template Component& AddNamed<DialogGiftMail>(Object&);
