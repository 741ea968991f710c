#include "designer/LetterWriter.h"

#include "designer/GameData.h"
#include "engine/data/Guid.h"
#include "engine/data/Text.h"
#include "inbox/delivery/InboxReward.h"

#include <openssl/core_names.h>
#include <openssl/evp.h>
#include <openssl/pem.h>

#include <fcntl.h>

namespace Corvane {

namespace {

constexpr unsigned KeyBits = 2048;

void Require(bool isDone, const char* what)
{
    if (!isDone)
        throw eng::Error(eng::ErrorKind::Cryptographic, std::string("can't ") + what);
}

std::string TextOf(evp_pkey_st* key, const char* part)
{
    BIGNUM* number = nullptr;
    Require(EVP_PKEY_get_bn_param(key, part, &number) == 1, "read the key");
    eng::Bytes bytes(static_cast<size_t>(BN_num_bytes(number)));
    BN_bn2bin(number, bytes.data());
    BN_free(number);
    return eng::toBase64(bytes);
}

} // namespace

InboxSigner::InboxSigner(evp_pkey_st* key)
    : m_Key(key, EVP_PKEY_free)
{
    Require(key != nullptr, "make or read the key");
}

InboxSigner InboxSigner::Create()
{
    return InboxSigner(EVP_RSA_gen(KeyBits));
}

InboxSigner InboxSigner::Read(const std::string& pem)
{
    const std::unique_ptr<BIO, decltype(&BIO_free)> file(
        BIO_new_mem_buf(pem.data(), static_cast<int>(pem.size())), BIO_free);
    return InboxSigner(PEM_read_bio_PrivateKey(file.get(), nullptr, nullptr, nullptr));
}

void InboxSigner::Write(const std::string& path) const
{
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL, S_IRUSR | S_IWUSR);
    const std::unique_ptr<BIO, decltype(&BIO_free)> stream(BIO_new_fd(file, BIO_CLOSE), BIO_free);
    const bool isWritten = file >= 0
        && PEM_write_bio_PrivateKey(stream.get(), m_Key.get(), nullptr, nullptr, 0, nullptr, nullptr) == 1;
    Require(isWritten, ("write the key to " + path + ": is there one already?").c_str());
}

InboxKey InboxSigner::PublicKey() const
{
    InboxKey key;
    key.Modulus = TextOf(m_Key.get(), OSSL_PKEY_PARAM_RSA_N);
    key.Exponent = TextOf(m_Key.get(), OSSL_PKEY_PARAM_RSA_E);
    key.Id = eng::toHex(eng::sha1(eng::bytesOf(key.Modulus))).substr(0, 12);
    return key;
}

void InboxSigner::Sign(const std::string& projectId, const InboxPlace& place, eng::Json& message) const
{
    const std::string keyId = PublicKey().Id;
    const eng::Bytes data = SignedBytes(projectId, place, keyId, message);
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    size_t size = 0;
    Require(EVP_DigestSignInit(context.get(), nullptr, EVP_sha256(), nullptr, m_Key.get()) > 0
            && EVP_DigestSign(context.get(), nullptr, &size, data.data(), data.size()) > 0,
        "sign");
    eng::Bytes value(size);
    Require(EVP_DigestSign(context.get(), value.data(), &size, data.data(), data.size()) > 0, "sign");
    message["signature"] = eng::Json::object({{"keyId", keyId}, {"value", eng::toBase64(value)}});
}

eng::Json MakeLetter(const std::string& text, const std::vector<std::pair<std::string, int>>& items)
{
    eng::Json gifts = eng::Json::list();
    for (const auto& [path, count] : items) {
        const auto item = Named<ItemSettingsID>(path);
        if (!item.IsValid())
            throw eng::Error(eng::ErrorKind::Argument, "there is no item " + path);
        gifts.add(eng::Json::object({{"itemId", item.GetGuid().toText()}, {"count", count}}));
    }
    return eng::Json::object({{"id", eng::Guid::random().toText()}, {"type", InboxReward::MessageType},
        {"version", InboxReward::SchemaVersion},
        {"payload", eng::Json::object({{"message", text}, {"items", std::move(gifts)}})}});
}

LetterWriter::LetterWriter(FirebaseRestClient cloud, std::string projectId, InboxSigner signer)
    : m_Cloud(std::move(cloud))
    , m_ProjectId(std::move(projectId))
    , m_Signer(std::move(signer))
{
}

eng::Task<int64_t> LetterWriter::Publish(std::string inboxId, eng::Json message) const
{
    const std::string root = "inboxes/" + inboxId;
    const eng::Json generation = eng::Json::parse(co_await m_Cloud.GetStringAsync(root + "/gen"));
    const eng::Json last = eng::Json::parse(co_await m_Cloud.GetStringAsync(root + "/publishedThrough"));
    const int64_t number = last.isNull() ? 1 : last.asInteger() + 1;
    const std::string gen = generation.isNull() ? eng::Guid::random().toText() : generation.asText();
    m_Signer.Sign(m_ProjectId, {inboxId, gen, number}, message);
    const eng::Json changes
        = eng::Json::object({{"gen", gen}, {"kind", inboxId.starts_with("uid:") ? "personal" : "shared"},
            {"messages/" + std::to_string(number), std::move(message)}, {"publishedThrough", number}});
    co_await m_Cloud.PatchStringAsync(root, changes.toText());
    co_return number;
}

eng::Task<> LetterWriter::Retire(std::string inboxId, int64_t number) const
{
    const std::string root = "inboxes/" + inboxId;
    const eng::Json generation = eng::Json::parse(co_await m_Cloud.GetStringAsync(root + "/gen"));
    eng::Json message = eng::Json::object({{"retired", true}});
    m_Signer.Sign(m_ProjectId, {inboxId, generation.asText(), number}, message);
    co_await m_Cloud.PutStringAsync(root + "/messages/" + std::to_string(number), message.toText());
}

} // namespace Corvane
