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

// The chat with all friends, and the letters that bring presents. News come as E_ReciveNewChatMessage and E_FriendsGetGiftMails.
namespace MessageUtils {

using Message = std::shared_ptr<Net::ChatMessage::ChatMessage>;
using Letter = std::shared_ptr<Net::AuthResponse::GiftMail>;

inline std::vector<Message> ChatMessages;     // in the order in which they were said
inline std::vector<Message> NewChatMessages;  // of these, what the player has not seen

bool HasCompany();  // the player is at home, may talk, and has friends who would hear it

// ---- what is held
bool IsShown(const Message& message);            // not when it asks for what the player does not know yet
bool IsNewMessage();                             // and the player may talk
std::optional<std::int64_t> GetLastMessageId();  // the newest
void AddMessage(const Message& message);
void AddMessages(const std::vector<Message>& messages);
void RemoveMessage(std::int64_t id);
void RemoveMessagesOf(std::int64_t shortUid);
void ClearAllMessages();
void SeeAllMessages();  // none is new any more, also after the next start

// ---- what the server is asked. Of the first three one waits at a time, the others fail meanwhile.
void GetMessages(std::optional<std::int64_t> lastMid = {}, Callback<> callbackEnd = {}, Callback<> callbackFailEnd = {});
// A product or a sticker. `position` is where its price leaves the screen.
void SendMessage(const std::optional<Consum>& product, bool useTicket, const std::optional<std::string>& sticker, Vec3 position,
                 Callback<> callbackEnd, Callback<> callbackFailEnd);
// One unit for a friend.
void Share(const Message& message, Vec3 position, Callback<> callbackEnd, Failure callbackFailEnd);
void GetGiftMails(Callback<> callbackEnd = {}, Callback<> callbackFailEnd = {});
// Its goods fly out of the middle of the screen.
void GetGiftFromMail(const Letter& giftMail, Callback<> callbackEnd, Callback<> callbackFailEnd);

// The next letter that the player has not put off in this round; `shown` is the one that he has just closed.
void ShowNextMail(const Letter& shown = {});

}  // namespace MessageUtils
