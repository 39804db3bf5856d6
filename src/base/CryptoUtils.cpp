#include "base/CryptoUtils.h"

#include <nettle/base16.h>
#include <nettle/base64.h>
#include <nettle/md5.h>
#include <nettle/sha2.h>

std::string CryptoUtils::GetMD5Hash(std::string_view text) {
    md5_ctx sum;
    md5_init(&sum);
    md5_update(&sum, text.size(), reinterpret_cast<const std::uint8_t*>(text.data()));
    std::uint8_t digest[MD5_DIGEST_SIZE];
    md5_digest(&sum, sizeof digest, digest);
    std::string letters(BASE64_ENCODE_RAW_LENGTH(sizeof digest), '\0');
    base64_encode_raw(letters.data(), sizeof digest, digest);
    return letters;
}

std::string CryptoUtils::GetSHA256Hash(std::string_view text) {
    sha256_ctx sum;
    sha256_init(&sum);
    sha256_update(&sum, text.size(), reinterpret_cast<const std::uint8_t*>(text.data()));
    std::uint8_t digest[SHA256_DIGEST_SIZE];
    sha256_digest(&sum, sizeof digest, digest);
    std::string letters(BASE16_ENCODE_LENGTH(sizeof digest), '\0');
    base16_encode_update(letters.data(), sizeof digest, digest);
    return letters;
}
