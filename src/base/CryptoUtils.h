#pragma once

#include <string>
#include <string_view>

namespace CryptoUtils {

// The MD5 digest of the text in Base64, 24 characters. Used for signing guest logins. MD5 isn't secure: don't use it to protect
// secrets.
std::string GetMD5Hash(std::string_view text);

// The SHA-256 digest as 64 lower-case hexadecimal digits. Equal digests mean equal texts.
std::string GetSHA256Hash(std::string_view text);

}  // namespace CryptoUtils
