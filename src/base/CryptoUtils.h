#pragma once

#include <string>
#include <string_view>

namespace CryptoUtils {

// The MD5 digest of the text in Base64, 24 characters. Signs guest logins; not for keeping secrets.
std::string GetMD5Hash(std::string_view text);

// The SHA-256 digest, 64 small hexadecimal digits. Whatever has the same one is the same.
std::string GetSHA256Hash(std::string_view text);

}  // namespace CryptoUtils
