#pragma once

#include <memory>

namespace Net::AuthResponse {
struct GiftMail;
}

// Opens the window of a letter. False when the letter lacks something that its kind needs.
bool ShowGiftMail(const std::shared_ptr<Net::AuthResponse::GiftMail>& letter);
