/*
 * Makes letters to players, signs them and puts them into inboxes in a Firebase database.
 * MakeLetter turns typed words into JSON and refuses what the game or its page can't take, before
 * anything is sent. LetterWriter then finds a free place in the inbox and has InboxSigner sign the
 * letter for just that project, inbox, generation and number, so signing has to wait until the
 * number is known. Writes that depend on an ETag keep two senders from taking the same place.
 */
#include "designer/LetterWriter.h"

#include "designer/GameData.h"
#include "engine/data/Guid.h"
#include "engine/data/Text.h"
#include "inbox/delivery/InboxReward.h"
#include "settings/SettingsFiles.h"
#include "settings/WrittenTimes.h"

#include <openssl/core_names.h>
#include <openssl/evp.h>
#include <openssl/pem.h>

#include <charconv>

#include <fcntl.h>

namespace Corvane {

namespace {

// Signatures of a new key have 256 bytes, which are 344 characters in base64.
constexpr unsigned KeyBits = 2048;

void Require(bool isDone, const char* what)
{
    if (!isDone)
        throw eng::Error(eng::ErrorKind::Cryptographic, std::string("can't ") + what);
}

// OpenSSL allocates the number because the pointer starts as null, so it is freed here. The bytes
// are big-endian without leading zeros: the usual exponent 65537 is 01 00 01 and becomes "AQAB".
std::string TextOf(evp_pkey_st* key, const char* part)
{
    BIGNUM* number = nullptr;
    Require(EVP_PKEY_get_bn_param(key, part, &number) == 1, "read the key");
    eng::Bytes bytes(static_cast<size_t>(BN_num_bytes(number)));
    BN_bn2bin(number, bytes.data());
    BN_free(number);
    return eng::toBase64(bytes);
}

[[noreturn]] void Refuse(const std::string& why)
{
    throw eng::Error(eng::ErrorKind::Argument, why);
}

eng::DateTime ReadDay(const std::string& text)
{
    const auto day = ReadWrittenDate(text);
    if (!day)
        Refuse("\"" + text + "\" is no date like \"2026-12-20\" or \"2026-12-20 18:00\"");
    return *day;
}

/// One that the item can have, by its name.
RaritySettingId FindRarity(const IItemSettings& item, const std::string& name)
{
    const auto* settings = dynamic_cast<const IRarityItemSetting*>(&item);
    // Fills only while the search fails. After the loop, a text in it means that the item has
    // rarities and none was matched, also when no name was given; an empty one means that any name
    // is too much.
    std::string known;
    if (settings && settings->SavedByRarity())
        for (const RaritySettingId& rarity : settings->GetSupportedRarities()) {
            if (rarity->GetName() == name)
                return rarity;
            known += (known.empty() ? "" : ", ") + rarity->GetName();
        }
    if (!known.empty())
        Refuse("which rarity? Write one behind the item, as in \"Items/Gems/Ruby:Rare\": " + known);
    if (!name.empty())
        Refuse("it has no rarities: " + name);
    return {};
}

/// `item`: the path of its settings, perhaps with a rarity.
eng::Json MakeGift(const std::string& item, const std::string& count)
{
    constexpr int Most = 1'000'000; // who wants more has slipped
    // Without a colon this is the length, so the path is the whole word. In "Items/Gems/Ruby:Rare"
    // it is 15: the path is the 15 characters before it and the rarity is "Rare".
    const size_t colon = std::min(item.find(':'), item.size());
    const std::string path = item.substr(0, colon);
    const auto id = SettingsFiles::Exists(path) ? Named<ItemSettingsID>(path) : ItemSettingsID();
    if (!id.IsValid())
        Refuse("there is no item " + path);
    int number = 0;
    const auto [end, error] = std::from_chars(count.data(), count.data() + count.size(), number);
    // The whole word must be a number: "20x" stops at the x and is refused, and so is one too
    // large for an int, which from_chars reports as an error.
    if (error != std::errc() || end != count.data() + count.size() || number < 1 || number > Most)
        Refuse("\"" + count + "\" is no number from 1 to " + std::to_string(Most) + " of " + path);
    eng::Json gift = eng::Json::object({{"itemId", id.GetGuid().toText()}, {"count", number}});
    const std::string rarityName = colon < item.size() ? item.substr(colon + 1) : "";
    if (const RaritySettingId rarity = FindRarity(*id, rarityName); !rarity.IsEmpty())
        gift["rarityId"] = rarity.GetGuid().toText();
    return gift;
}

/// The game takes more, but its page can't show it.
void CheckRoom(const std::string& text, const eng::Json& gifts)
{
    constexpr int64_t MostLetters = 400, MostSlots = 5;
    // Bytes of the form 10xxxxxx continue a letter and aren't counted: "é" is C3 A9 and counts
    // once.
    const auto letters = std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; }); // of UTF-8
    if (letters > MostLetters)
        Refuse("its page has room for " + std::to_string(MostLetters) + " letters, and this text has "
            + std::to_string(letters));
    int64_t slots = 0;
    // A stackable gift takes one place whatever its count, others one for each piece: 500 gems and
    // 4 rubies fill 5 places and fit, a fifth ruby doesn't. The ids are parsed without a check
    // because MakeGift has written them.
    for (const eng::Json& gift : gifts.items())
        slots += ItemSettingsID(*eng::Guid::parse(gift["itemId"].asText()))->IsStackable()
            ? 1
            : gift["count"].asInteger();
    if (slots > MostSlots)
        Refuse("its page has room for " + std::to_string(MostSlots) + " gifts, and each jewel takes a place");
}

} // namespace

// Takes over the key, which is freed with the last copy of the signer. Create and Read pass on
// whatever OpenSSL returns, so their failures arrive here as null and throw.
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
    // The BIO reads from the text itself without copying it, so `pem` must stay unchanged until
    // the key is read.
    const std::unique_ptr<BIO, decltype(&BIO_free)> file(
        BIO_new_mem_buf(pem.data(), static_cast<int>(pem.size())), BIO_free);
    return InboxSigner(PEM_read_bio_PrivateKey(file.get(), nullptr, nullptr, nullptr));
}

void InboxSigner::Write(const std::string& path) const
{
    // O_EXCL makes this fail if the file exists, so a key is never overwritten, and only the owner
    // gets rights to the new file. The BIO closes it; if opening failed, the test below stops
    // before writing.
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
    // Hashes the base64 text of the modulus, not its bytes. The same key gives the same id each
    // time, so Sign can work it out again.
    key.Id = eng::toHex(eng::sha1(eng::bytesOf(key.Modulus))).substr(0, 12);
    return key;
}

void InboxSigner::Sign(const std::string& projectId, const InboxPlace& place, eng::Json& message) const
{
    const std::string keyId = PublicKey().Id;
    const eng::Bytes data = SignedBytes(projectId, place, keyId, message);
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    size_t size = 0;
    // The first EVP_DigestSign has no buffer and only tells how much room the signature needs; the
    // second one makes it.
    Require(EVP_DigestSignInit(context.get(), nullptr, EVP_sha256(), nullptr, m_Key.get()) > 0
            && EVP_DigestSign(context.get(), nullptr, &size, data.data(), data.size()) > 0,
        "sign");
    eng::Bytes value(size);
    Require(EVP_DigestSign(context.get(), value.data(), &size, data.data(), data.size()) > 0, "sign");
    // Replaces an earlier signature, as when Publish has to sign again for the next place.
    message["signature"] = eng::Json::object({{"keyId", keyId}, {"value", eng::toBase64(value)}});
}

eng::Json MakeLetter(const std::vector<std::string>& words, eng::DateTime now)
{
    constexpr int UsualDays = 30;
    eng::Json gifts = eng::Json::list();
    std::optional<eng::DateTime> from, end;
    // The text and its pairs make an odd number of words, so an even one means that there is no
    // text or that the last word lacks its partner.
    if (words.size() % 2 == 0)
        Refuse(words.empty() ? "a letter needs a text" : "nothing follows \"" + words.back() + "\"");
    for (size_t i = 1; i < words.size(); i += 2) {
        if (words[i] == "from")
            from = ReadDay(words[i + 1]);
        else if (words[i] == "until")
            end = ReadDay(words[i + 1]) + eng::TimeSpan::ofDays(words[i + 1].find(':') == std::string::npos);
        else
            gifts.add(MakeGift(words[i], words[i + 1]));
    }
    // A first day in the past doesn't shorten the usual 30 days, as they count from now at the
    // earliest.
    const eng::DateTime start = std::max(from.value_or(now), now);
    if (!end)
        end = start + eng::TimeSpan::ofDays(UsualDays);
    if (*end <= start)
        Refuse("it would end before it comes");
    const eng::Json lapses = eng::Json::object(
        {{"version", 1}, {"kind", "time"}, {"expiresAt", eng::format("{0:yyyy-MM-ddTHH:mm:ss}", *end)}});
    eng::Json letter
        = eng::Json::object({{"id", eng::Guid::random().toText()}, {"type", InboxReward::MessageType},
            {"version", InboxReward::SchemaVersion}, {"retention", eng::Json::list({lapses})},
            {"payload", eng::Json::object({{"message", words[0]}, {"items", std::move(gifts)}})}});
    // In milliseconds, while "expiresAt" is a written time. Without "from" the member is left out.
    if (from)
        letter["readyAt"] = from->unixSeconds() * 1000;
    InboxReward::Read(letter["payload"]); // throws for what the game would
    CheckRoom(words[0], letter["payload"]["items"]);
    return letter;
}

LetterWriter::LetterWriter(FirebaseRestClient cloud, std::string projectId, InboxSigner signer)
    : m_Cloud(std::move(cloud))
    , m_ProjectId(std::move(projectId))
    , m_Signer(std::move(signer))
{
}

// Answers the generation that is there, or tries to write a fresh one. If another sender was
// faster, the conditional write hands back their value, and that one counts. The kind is written
// first, so an inbox with a generation has its kind, too. The task uses this writer, which must
// live until it ends.
eng::Task<std::string> LetterWriter::Open(std::string inboxId) const
{
    const std::string root = "inboxes/" + inboxId, fresh = eng::Guid::random().toText();
    const CloudValue there = co_await m_Cloud.GetStringWithETagAsync(root + "/gen");
    if (const eng::Json generation = eng::Json::parse(there.Json); !generation.isNull())
        co_return generation.asText();
    const eng::Json kind(inboxId.starts_with("uid:") ? "personal" : "shared");
    co_await m_Cloud.PutStringAsync(root + "/kind", kind.toText());
    const std::optional<CloudValue> other
        = co_await m_Cloud.PutStringIfMatchAsync(root + "/gen", eng::Json(fresh).toText(), there.ETag);
    co_return other ? eng::Json::parse(other->Json).asText() : fresh;
}

/// Others may be sending, too: each letter takes the first place where none lies yet, and only then do
/// players look that far.
eng::Task<int64_t> LetterWriter::Publish(std::string inboxId, eng::Json message) const
{
    const std::string root = "inboxes/" + inboxId, last = root + "/publishedThrough",
                      generation = co_await Open(inboxId);
    const eng::Json published = eng::Json::parse(co_await m_Cloud.GetStringAsync(last));
    int64_t number = published.isNull() ? 0 : published.asInteger();
    // Each pass tries the next number, both after a place that is filled and after a write that
    // lost to another sender. If 7 is published and 8 already holds a letter, this one becomes 9.
    // The signature covers the number, so it is made anew for each try.
    for (bool isTaken = true; isTaken;) {
        const std::string place = root + "/messages/" + std::to_string(++number);
        const CloudValue there = co_await m_Cloud.GetStringWithETagAsync(place);
        if (there.Json != "null")
            continue;
        m_Signer.Sign(m_ProjectId, {inboxId, generation, number}, message);
        isTaken = (co_await m_Cloud.PutStringIfMatchAsync(place, message.toText(), there.ETag)).has_value();
    }
    // The maximum keeps the number of a sender who has got further: 9 doesn't lower a 10.
    co_await UpdateNumber(m_Cloud, last, [number](int64_t n) { return std::max(n, number); });
    co_return number;
}

eng::Task<> LetterWriter::Retire(std::string inboxId, int64_t number) const
{
    const std::string root = "inboxes/" + inboxId;
    const eng::Json generation = eng::Json::parse(co_await m_Cloud.GetStringAsync(root + "/gen"));
    const eng::Json last = eng::Json::parse(co_await m_Cloud.GetStringAsync(root + "/publishedThrough"));
    // Only published numbers can be retired. Passing this also means that the inbox has a
    // generation, since Publish opens it before it raises the number.
    if (number < 1 || last.isNull() || number > last.asInteger())
        Refuse("there is no letter " + std::to_string(number) + " to " + inboxId);
    // The place isn't emptied but overwritten with a message that is signed like a letter, for the
    // same inbox, generation and number.
    eng::Json message = eng::Json::object({{"retired", true}});
    m_Signer.Sign(m_ProjectId, {inboxId, generation.asText(), number}, message);
    co_await m_Cloud.PutStringAsync(root + "/messages/" + std::to_string(number), message.toText());
}

} // namespace Corvane
