#pragma once

#include "engine/data/Bytes.h"

#include <array>
#include <memory>

struct evp_pkey_st;

namespace eng {

std::array<uint8_t, 16> md5(ByteView bytes);
std::array<uint8_t, 20> sha1(ByteView bytes);

/// DES in blocks that hang on each other; key and vector have 8 bytes. It keeps the curious out, nobody else.
/// Throws "cryptographic" for a wrong length, and for what doesn't decrypt.
Bytes encryptDes(ByteView data, ByteView key, ByteView vector);
Bytes decryptDes(ByteView data, ByteView key, ByteView vector);

/// A public RSA key for PKCS#1 v1.5 signatures with SHA-256.
class RsaKey {
public:
    /// Both in standard Base64, highest byte first. Throws "cryptographic" for a key that can't be one.
    RsaKey(std::string_view modulus, std::string_view exponent);

    int bits() const;
    bool verifies(ByteView data, ByteView signature) const;

private:
    std::shared_ptr<evp_pkey_st> m_key;
};

} // namespace eng
