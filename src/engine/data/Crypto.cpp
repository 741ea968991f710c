/*
 * Computes check sums, runs DES and checks RSA signatures through OpenSSL. What the library
 * allocates goes into owners that free it however a function ends. Both DES directions share one
 * routine, and an RsaKey builds its key once, in the constructor, for the other methods to read. A
 * failed digest, cipher run or key build throws, while a failed signature check just answers
 * false.
 */
#include "engine/data/Crypto.h"

#include "engine/base/Error.h"
#include "engine/data/Text.h"

#include <openssl/core_names.h>
#include <openssl/evp.h>
#include <openssl/param_build.h>
#include <openssl/rsa.h>

namespace eng {

namespace {

// `Size` must be what the method writes, 16 bytes for MD5 and 20 for SHA-1, since the library
// fills the array without knowing its end.
template <size_t Size> std::array<uint8_t, Size> digest(ByteView bytes, const EVP_MD* method)
{
    std::array<uint8_t, Size> result{};
    unsigned size = Size;
    if (!EVP_Digest(bytes.data(), bytes.size(), result.data(), &size, method, nullptr))
        throw Error(ErrorKind::Cryptographic, "this system can't compute the check sum");
    return result;
}

// Makes a free function part of the type, so an owner needs no function pointer when it is
// created.
template <auto Free> struct Freed {
    template <class T> void operator()(T* thing) const { Free(thing); }
};
template <class T, auto Free> using Owned = std::unique_ptr<T, Freed<Free>>;
using Number = Owned<BIGNUM, BN_free>;

Number numberOf(std::string_view base64)
{
    const Bytes bytes = fromBase64(base64);
    return Number(BN_bin2bn(bytes.data(), static_cast<int>(bytes.size()), nullptr));
}

enum class Way { Decrypt = 0, Encrypt = 1 };

Bytes runDes(ByteView data, ByteView key, ByteView vector, Way way)
{
    constexpr size_t BlockSize = 8;
    // The library reads key and vector through bare pointers, so their lengths have to be checked
    // before it sees them.
    if (key.size() != BlockSize || vector.size() != BlockSize)
        throw Error(ErrorKind::Cryptographic, "key and vector must have 8 bytes");
    Bytes threeKeys; // the library has only the triple form: with equal keys it is the single one
    for (int i = 0; i < 3; ++i)
        threeKeys.insert(threeKeys.end(), key.begin(), key.end());
    const Owned<EVP_CIPHER_CTX, EVP_CIPHER_CTX_free> context(EVP_CIPHER_CTX_new());
    // Padding adds 1 to 8 bytes: 5 bytes become 8, and 8 become 16. One extra block is therefore
    // enough.
    Bytes result(data.size() + BlockSize);
    int size = 0, rest = 0;
    if (EVP_CipherInit_ex(context.get(), EVP_des_ede3_cbc(), nullptr, threeKeys.data(), vector.data(),
            static_cast<int>(way))
            <= 0
        || EVP_CipherUpdate(context.get(), result.data(), &size, data.data(), static_cast<int>(data.size()))
            <= 0
        || EVP_CipherFinal_ex(context.get(), result.data() + size, &rest) <= 0)
        throw Error(ErrorKind::Cryptographic, "the data don't fit the key");
    // Only now is the length known: the final call writes the last block, or when decrypting
    // checks the padding and leaves it out.
    result.resize(static_cast<size_t>(size + rest));
    return result;
}

} // namespace

std::array<uint8_t, 16> md5(ByteView bytes)
{
    return digest<16>(bytes, EVP_md5());
}

std::array<uint8_t, 20> sha1(ByteView bytes)
{
    return digest<20>(bytes, EVP_sha1());
}

Bytes encryptDes(ByteView data, ByteView key, ByteView vector)
{
    return runDes(data, key, vector, Way::Encrypt);
}

Bytes decryptDes(ByteView data, ByteView key, ByteView vector)
{
    return runDes(data, key, vector, Way::Decrypt);
}

RsaKey::RsaKey(std::string_view modulus, std::string_view exponent)
{
    const Number n = numberOf(modulus), e = numberOf(exponent);
    const Owned<OSSL_PARAM_BLD, OSSL_PARAM_BLD_free> builder(OSSL_PARAM_BLD_new());
    OSSL_PARAM_BLD_push_BN(builder.get(), OSSL_PKEY_PARAM_RSA_N, n.get());
    OSSL_PARAM_BLD_push_BN(builder.get(), OSSL_PKEY_PARAM_RSA_E, e.get());
    // The builder merely refers to `n` and `e` until this call copies them, so both must live at
    // least this long.
    const Owned<OSSL_PARAM, OSSL_PARAM_free> parameters(OSSL_PARAM_BLD_to_param(builder.get()));
    const Owned<EVP_PKEY_CTX, EVP_PKEY_CTX_free> context(EVP_PKEY_CTX_new_from_name(nullptr, "RSA", nullptr));
    EVP_PKEY* key = nullptr;
    if (BN_is_zero(n.get()) || BN_is_zero(e.get()) || EVP_PKEY_fromdata_init(context.get()) <= 0
        || EVP_PKEY_fromdata(context.get(), &key, EVP_PKEY_PUBLIC_KEY, parameters.get()) <= 0)
        throw Error(ErrorKind::Cryptographic, "no RSA key");
    // The shared pointer remembers how to free the key, so the header gets by with a declared
    // type, and copies of an RsaKey share one key.
    m_key.reset(key, EVP_PKEY_free);
}

int RsaKey::bits() const
{
    return EVP_PKEY_get_bits(m_key.get());
}

bool RsaKey::verifies(ByteView data, ByteView signature) const
{
    const Owned<EVP_MD_CTX, EVP_MD_CTX_free> context(EVP_MD_CTX_new());
    // Belongs to `context` and is freed with it, so it gets no owner.
    EVP_PKEY_CTX* padding = nullptr;
    // The last call gives 1 only for a match; 0 is a wrong signature and a negative number an
    // error.
    return EVP_DigestVerifyInit(context.get(), &padding, EVP_sha256(), nullptr, m_key.get()) > 0
        && EVP_PKEY_CTX_set_rsa_padding(padding, RSA_PKCS1_PADDING) > 0
        && EVP_DigestVerify(context.get(), signature.data(), signature.size(), data.data(), data.size()) == 1;
}

} // namespace eng
