#include "game/core/Session.h"

#include "base/Dice.h"

const std::string& Session::SessionID() {
    if (_sessionId.empty()) {
        _sessionId = SecureDigits(10);
        _sessionSecret = SecureLetters(22);
    }
    return _sessionId;
}
