#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Vector.h"
#include "game/core/Callback.h"
#include "records/Consum.h"
#include "records/Social.h"
#include "rules/Messages.h"

// The chat with all friends, and letters with gifts. E_ReciveNewChatMessage and E_FriendsGetGiftMails tell about new ones.
namespace MessageUtils {

using Message = std::shared_ptr<Net::ChatMessage::ChatMessage>;
using Letter = std::shared_ptr<Net::AuthResponse::GiftMail>;

inline std::vector<Message> ChatMessages;     // sorted by id, the oldest first
inline std::vector<Message> NewChatMessages;  // those of them that the player hasn't seen

bool IsChatAvailable();  // whether the player is at home, may chat, and has friends

// ---- what is held
// False if the message has expired or is fulfilled, asks for a product above the player's level, or its sender is no friend any
// more.
bool IsShown(const Message& message);
bool IsNewMessage();                             // whether there is a new one, and the player may chat
std::optional<std::int64_t> GetLastMessageId();  // empty when there are no messages
void AddMessage(const Message& message);
void AddMessages(const std::vector<Message>& messages);
void RemoveMessage(std::int64_t id);
void RemoveMessagesOf(std::int64_t shortUid);
void ClearAllMessages();
void SeeAllMessages();  // marks all as seen and saves that

// ---- requests to the server. GetMessages fails while another GetMessages waits for its answer. SendMessage and Share fail
// while either of them waits for its answer.

// Loads all messages, or only those after the one with the id `lastMid`.
void GetMessages(std::optional<std::int64_t> lastMid = {}, Callback<> callbackEnd = {}, Callback<> callbackFailEnd = {});
// Asks for a product, or sends a sticker. `position` is the place of the action on the screen (How::From).
void SendMessage(const std::optional<Consum>& product, bool useTicket, const std::optional<std::string>& sticker, Vec3 position,
                 Callback<> callbackEnd, Callback<> callbackFailEnd);
// Gives one unit of the product that a friend has asked for.
void Share(const Message& message, Vec3 position, Callback<> callbackEnd, Failure callbackFailEnd);
void GetGiftMails(Callback<> callbackEnd = {}, Callback<> callbackFailEnd = {});
// Takes the goods from a letter. They fly from the middle of the screen.
void GetGiftFromMail(const Letter& giftMail, Callback<> callbackEnd, Callback<> callbackFailEnd);

// Opens the next letter that hasn't been shown in this round. `shown`: the letter that the player has just closed; without it a
// new round begins.
void ShowNextMail(const Letter& shown = {});

}  // namespace MessageUtils
