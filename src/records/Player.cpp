#include "records/Player.h"

#include "base/Fields.h"
#include "records/Buildings.h"
#include "records/Greenhouse.h"
#include "records/Progress.h"
#include "records/Sea.h"
#include "records/Shop.h"
#include "records/Slots.h"
#include "records/Social.h"

namespace Net::AuthResponse {

Player::Player() = default;
Player::Player(const Player&) = default;
Player::Player(Player&&) = default;
Player& Player::operator=(const Player&) = default;
Player& Player::operator=(Player&&) = default;
Player::~Player() = default;

const FieldList& FieldsOf(const Player*) { return Fields::List<Player>(); }

}  // namespace Net::AuthResponse
