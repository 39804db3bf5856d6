#include "server/Sessions.h"

#include <ctime>
#include <utility>

#include "base/Clock.h"
#include "base/CryptoUtils.h"
#include "records/Errors.h"
#include "rules/Names.h"
#include "server/Days.h"

namespace Server {

namespace {

constexpr std::int64_t kFreshLogin = 300;  // seconds after a login during which it proves who owns the farm
constexpr int kMostGuesses = 300;          // wrong ids from one address in a minute
constexpr std::size_t kShortestSession = 10, kShortestSecret = 20, kShortestGuest = 9;

std::string SessionOf(std::string_view id, std::string_view secret) {
    if (!IsId(id, kShortestSession)) return {};
    if (secret.empty()) return std::string(id);
    return IsId(secret, kShortestSecret) ? std::string(id) + "." + std::string(secret) : "";
}

}  // namespace

Sender::Sender(std::string_view id, std::string_view secret, std::string_view token, std::string from, std::string_view known,
               bool isLocal)
    : Session(SessionOf(id, secret)),
      HasSecret(!secret.empty()),
      Token(token),
      From(std::move(from)),
      IsKnown(!Session.empty() && Session == known),
      IsLocal(isLocal || From.empty()) {}

Sessions::Sessions(World& world, std::string key, std::string developer)
    : _world(world), _key(std::move(key)), _developer(std::move(developer)) {}

// Whether many wrong ids have come from the sender's address. Connections on which a session is in use already are not
// affected.
bool Sessions::IsSuspected(const Sender& sender) {
    return !sender.IsInsideGame() && !sender.IsKnown && _guesses.Of(sender.From) >= kMostGuesses;
}

const Account* Sessions::Find(const Sender& sender) {
    const bool suspected = IsSuspected(sender);
    if (sender.Session.empty() || (suspected && !sender.HasSecret)) return nullptr;
    const Account* account = _world.FindBySession(sender.Session, !suspected);
    const bool ended = account && !sender.IsInsideGame() &&
                       (_world.SecondsSilent(*account) > kSilence || account->Tables != _world.content.Tag());
    return ended ? nullptr : account;
}

Refusal Sessions::RefuseUnknown(const Sender& sender) {
    if (sender.Session.empty() || IsSuspected(sender)) return ErrorConsts::UNKNOWN_SESSION;
    if (!sender.IsInsideGame()) _guesses.Count(sender.From);
    return _world.HasEnded(sender.Session) ? ErrorConsts::OTHER_DEVICE : ErrorConsts::UNKNOWN_SESSION;
}

bool Sessions::IsOwner(const Sender& sender, const Account& account) const {
    return sender.HasSecret || sender.IsInsideGame() || _world.SecondsSinceLogin(account) <= kFreshLogin;
}

Refusal Sessions::MayLogIn(const Sender& sender, const std::string& loginId, const std::string& signature) const {
    const bool isGuest = loginId.starts_with("gen_");
    if (!IsId(loginId, isGuest ? kShortestGuest : 1)) return ErrorConsts::REFUSED;
    if (isGuest && signature != CryptoUtils::GetMD5Hash(loginId + "_" + _key)) return ErrorConsts::OTHER_KEY;
    if (!isGuest && !_world.store.Vouches(loginId, sender.Token)) return ErrorConsts::REFUSED;
    return {};
}

Refusal Sessions::LogIn(const Sender& sender, const Requests::SessionAuth& request, bool again, Account*& account) {
    if (sender.Session.empty()) return ErrorConsts::REFUSED;
    if (_maintenance) return ErrorConsts::MAINTENANCE;
    if (Refusal refusal = MayLogIn(sender, request.Uid, request.Auth.Sig.value_or(""))) return refusal;
    const Account* known = _world.FindByLogin(request.Uid);
    // A login with a new session id but without a secret counts as a guess: the reply shows whether another player has that
    // session id.
    const bool isGuess = !sender.HasSecret && !sender.IsInsideGame() && (!known || known->SessionId != sender.Session);
    if (isGuess && _guesses.Count(sender.From) > kMostGuesses) return ErrorConsts::UNKNOWN_SESSION;
    const Account* holder = _world.FindBySession(sender.Session);
    if (holder && holder != known) return ErrorConsts::UNKNOWN_SESSION;
    if (!known && !sender.IsLocal && !_newcomers.Allows(sender.From, request.Uid, std::int64_t(ClockSeconds())))
        return ErrorConsts::TOO_MANY_GUESTS;
    account = known ? _world.Change(known->Player.ShortUid)
                    : &_world.Create(request.Uid, _world.content.Beginner(), sender.IsLocal ? 0 : std::time(nullptr));

    auto& player = account->Player;
    if (request.Uid == account->LoginId) _world.ForgetFormerLogin(*account);
    if (player.Name.empty() && Names::IsAllowed(request.Name)) player.Name = request.Name;
    if (!_developer.empty() && _developer == request.Uid) player.IsDeveloper = true;
    if (!again) Days::LogIn(_world, *account, _world.clock.Now());
    account->Tables = _world.content.Tag();
    _world.BeginSession(*account, sender.Session);
    return {};
}

}  // namespace Server
