#include "game/friends/MenuFriendChat.h"

#include <algorithm>

#include "base/Lookup.h"
#include "engine/Tween.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Templates.h"
#include "game/core/EventManager.h"
#include "game/core/Factory.h"
#include "game/core/GameFarm.h"
#include "game/core/Inventory.h"
#include "game/core/LocalizeManager.h"
#include "game/core/ProjectUtils.h"
#include "game/core/events/ResourceEvents.h"
#include "game/core/events/SocialEvents.h"
#include "game/friends/FriendElement.h"
#include "game/friends/FriendUtils.h"
#include "game/map/GameUI.h"
#include "game/ui/DialogSystem.h"
#include "game/ui/Scrollers.h"
#include "game/ui/UIUtils.h"
#include "game/ui/WindowClass.h"
#include "records/Errors.h"
#include "records/Player.h"
#include "records/static/Farm.h"
#include "records/static/Static.h"
#include "rules/Constants.h"
#include "rules/Tickets.h"

using MessageUtils::Message;

// The card of one message: its sender, and the product that they ask for or their sticker.
class FriendChatPanelElement final : public Component {
 public:
    std::function<void(const Message&)> Click;

    void Awake() override {
        Host().Need<Button>("ButtonShare").OnClick.Listen(*this, [this] {
            if (Click) Click(_chatMessage);
        });
    }
    void OnEnable() override {
        EventManager::AddListener<E_ChangeTotalConsum, &FriendChatPanelElement::ButtonUpdate>(this, WhileShown);
    }

    void Init(const Message& message) {
        _chatMessage = message;
        Host().Name = "message " + std::to_string(message->Id);
        Host().SetActive(Draw());
    }
    bool IsInChat() const { return Contains(MessageUtils::ChatMessages, _chatMessage); }
    // Whether the message has expired since it was drawn, or is no longer in the chat.
    bool IsOutdated() const { return Host().ActiveSelf() && !(IsInChat() && MessageUtils::IsShown(_chatMessage)); }

 private:
    // Returns false if the message must not be shown.
    bool Draw() {
        if (!MessageUtils::IsShown(_chatMessage)) return false;
        const auto& [product, sticker] = _chatMessage->Message;
        const bool isSticker = !product && sticker != MessageUtils::kSeasonGift;
        const Sprite picture = isSticker && !sticker.empty() ? Objects::Factory::Instance().GetStiker(sticker) : Sprite();
        if (isSticker && !picture) return false;

        auto& card = Host().Need<FriendElement>("Speaker");
        const bool isMine = _chatMessage->ShortUid == MyFarm().player.ShortUid;
        isMine ? card.InitSelf()
               : card.Init(_chatMessage->ShortUid, FriendUtils::TryGetFriendDataByShortUid(_chatMessage->ShortUid));
        Host().Need("Speaker").SetSiblingIndex(isMine ? 1 : 0);  // the player's own card stands on the right
        Host().Need("Product").SetActive(bool(product));
        Host().Need("Sticker").SetActive(isSticker);
        Host().Need("SeasonGift").SetActive(!product && !isSticker);
        if (!product) return Host().Need<Image>("Sticker").SetSprite(picture), true;
        Host().Need<Image>("ProductIcon").SetSprite(ProjectUtils::GetProductIconById(product->Type));
        Host().Need<Label>("ProductCount").SetText("x" + std::to_string(Open()));
        Host().Need("ButtonShare").SetActive(!isMine);
        ButtonUpdate();
        return true;
    }
    std::int64_t Open() const { return _chatMessage->Message.Consum->Amount - _chatMessage->Message.Consum->SharedAmount; }

    void ButtonUpdate() {
        const auto& product = _chatMessage->Message.Consum;
        if (!product) return;
        const std::int64_t owned = ProjectUtils::GetTotalConsumAmount(product->Type);
        Label& count = Host().Need<Label>("ShareCount");
        count.SetText(std::to_string(owned) + "/" + std::to_string(Open()));
        count.SetColors(owned > 0 ? "whiteDefault" : "priceBad");
    }

    Message _chatMessage;
};

// ---- the panel --------------------------------------------------------------------------------------------

void MenuFriendChat::Awake() {
    _timer.Add<&MenuFriendChat::OneSecondUpdate>(this);
    Host().Need<Button>("ButtonAsk").OnClick.Listen(*this, [] { DialogSystem::Open("DialogRequestFriendProduct"); });
    Host().Need<Button>("ButtonStickers").OnClick.Listen(*this, [this] {
        ShowStickers(!Host().Need("MenuStickers").ActiveSelf());
    });
    Object& stickers = Host().Need("MenuStickers").Need("Content");
    for (const std::string& id : Objects::Factory::Instance().GetStikers()) {
        Object& cell = *Templates::Make("StickerElement", &stickers);
        cell.Name = id;
        cell.Need<Image>("Icon").SetSprite(Objects::Factory::Instance().GetStiker(id));
        cell.Get<Button>()->OnClick.Listen(*this, [this, id, &cell] { SendSticker(id, cell.Rect->OnScreen().Center()); });
    }
    ShowStickers(false);
}

void MenuFriendChat::Start() {
    EventManager::AddListener<E_FriendsRemove, &MenuFriendChat::Redraw>(this);
    EventManager::AddListener<E_FriendsShare, &MenuFriendChat::Redraw>(this);
}

void MenuFriendChat::OnEnable() {
    _timer.Start();
    OneSecondUpdate();
    ShowStickers(false);
    RedrawNewMessage(true);
}

void MenuFriendChat::Redraw() {
    const auto& messages = MessageUtils::ChatMessages;
    Object& list = Host().Need("Messages").Need("Content");
    while (_elements.size() < messages.size()) {
        _elements.push_back(Templates::Make("ChatCard", &list)->Get<FriendChatPanelElement>());
        _elements.back()->Click = [this](const Message& message) { ShareProduct(message); };
    }
    // Each message keeps its card when others disappear: the next quick tap must not give something to another friend.
    std::ranges::stable_partition(_elements, &FriendChatPanelElement::IsInChat);
    bool any = false;
    for (std::size_t i = 0; i < _elements.size(); ++i) {
        _elements[i]->Host().SetSiblingIndex(int(i));
        if (i < messages.size())
            _elements[i]->Init(messages[i]);
        else
            _elements[i]->Host().SetActive(false);
        any |= _elements[i]->Host().ActiveSelf();
    }
    Host().Need("Silence").SetActive(!any);
}

void MenuFriendChat::RedrawNewMessage(bool nowOpened) {
    Redraw();
    auto* scroll = &Host().Need<ScrollRect>("Messages");
    // Delayed, because the list may have just been activated.
    Invoke("newest", 0, [scroll, nowOpened] {
        Tweens::Kill(*scroll);
        if (nowOpened) return scroll->SetShare({0, 0});
        ValueTo(*scroll, scroll->Share().y, 0, 0.3f, [scroll](float y) { scroll->SetShare({0, y}); });
    });
}

// Removes old messages, and shows what another request costs now and how long it takes until the next free one.
void MenuFriendChat::OneSecondUpdate() {
    if (std::ranges::any_of(_elements, &FriendChatPanelElement::IsOutdated)) Redraw();
    const Farm farm = MyFarm();
    const bool isFree = MessageUtils::IsRequestFree(farm);
    Host().Need("AskPrice").SetActive(!isFree);
    Host().Need("AskTimer").SetActive(!isFree);
    if (isFree) return;
    UIUtils::ShowPrice(Host().Need("AskPrice"),
                       MessageUtils::GetRequestPrice(farm, ProjectUtils::IsEnough(TicketUtils::TicketChat, 1)));
    const std::int64_t left = ProjectUtils::GetPlayerCustomLong(farm.player, Custom::ChatRequestMessagesTimer) - farm.now;
    Host()
        .Need<Label>("AskTimer")
        .SetText(LocalizeManager::Get("friend.chatRequestTimeout", {{"time", ProjectUtils::ParseTimeGood(left)}}));
}

// ---- giving -----------------------------------------------------------------------------------------------

void MenuFriendChat::ShareProduct(const Message& message) {
    if (_waitResponse || !message || !message->Message.Consum) return;
    const Consums price{{message->Message.Consum->Type, 1}};
    ProjectUtils::IsSpentLastProduct(price, Alive(this, [this, message](bool goOn) {
                                         if (goOn) ShareProductComplete(message);
                                     }));
}

void MenuFriendChat::ShareProductComplete(const Message& message) {
    if (std::exchange(_waitResponse, true)) return;
    const auto ended = [this] {
        _waitResponse = false;
        Redraw();
    };
    const Vec2 middle = Host().Need("Messages").Rect->OnScreen().Center();
    MessageUtils::Share(message, Vec3{middle, 0},
                        Alive(this,
                              [ended, message, middle] {
                                  GameUI::Tell(middle, LocalizeManager::Get("ui.thanks"));
                                  const auto& asked = *message->Message.Consum;
                                  if (asked.SharedAmount >= asked.Amount) MessageUtils::RemoveMessage(message->Id);
                                  EventManager::TriggerEvent(E_FriendsShare{message->Id});
                                  ended();
                              }),
                        Alive(this, [ended, message](const OpError* error) {
                            if (error && error->Code == ErrorConsts::Messages::MISSING_OR_EXPIRED)
                                MessageUtils::RemoveMessage(message->Id);
                            ended();
                        }));
}

// ---- stickers ---------------------------------------------------------------------------------------------

void MenuFriendChat::ShowStickers(bool shown) {
    Object& stickers = Host().Need("MenuStickers");
    stickers.SetActive(shown);
    if (shown) stickers.GetInChildren<ScrollRect>()->SetShare({0, 1});  // begins at the top each time
}

void MenuFriendChat::SendSticker(const std::string& id, Vec2 at) {
    const Farm farm = MyFarm();
    if (!MessageUtils::MaySendSticker(farm)) {
        const std::int64_t left = ProjectUtils::GetPlayerCustomLong(farm.player, Custom::ChatStickerMessagesTimer) - farm.now;
        return GameUI::Tell(at, LocalizeManager::Get("chat.stickerTimeout", {{"time", ProjectUtils::ParseTimeGood(left)}}));
    }
    const Callback<> hide = Alive(this, [this] { ShowStickers(false); });
    MessageUtils::SendMessage({}, false, id, {}, hide, hide);
}

template Component& AddNamed<FriendChatPanelElement>(Object&);
template Component& AddNamed<MenuFriendChat>(Object&);
