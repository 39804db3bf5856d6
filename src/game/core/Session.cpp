#include "game/core/Session.h"

#include "base/Dice.h"
#include "game/core/Global.h"

bool Session::OnFriendFarm() { return Global::Instance()->IsFriendFarm; }
bool Session::NeedsReset() { return Global::Instance()->IsNeedReset; }
const std::shared_ptr<const Net::Static::Static>& Session::Config() { return Global::Instance()->Static; }
const std::shared_ptr<Net::AuthResponse::Player>& Session::Mine() { return Global::Instance()->MyProfile; }

const std::string& Session::SessionID() {
    if (_sessionId.empty()) {
        _sessionId = SecureDigits(10);
        _sessionSecret = SecureLetters(22);
    }
    return _sessionId;
}
