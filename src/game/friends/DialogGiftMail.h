#pragma once

#include <memory>

namespace Net::AuthResponse {
struct GiftMail;
}

// Opens a letter. False when it lacks what its kind needs.
bool ShowGiftMail(const std::shared_ptr<Net::AuthResponse::GiftMail>& letter);
