#include "inbox/delivery/InboxSignature.h"

#include "engine/base/Error.h"
#include "engine/data/Text.h"

#include <algorithm>
#include <bit>
#include <cmath>

namespace Corvane {

namespace {

constexpr const char* Context = "Bastionfall inbox message 1";
constexpr double LargestExactInteger = 9007199254740991; // 2^53 - 1
constexpr int LeastBits = 2048;

[[noreturn]] void Fail(const char* message)
{
    throw eng::Error(eng::ErrorKind::Cryptographic, message);
}

/// Numbers are written with their lowest byte first.
class Writer {
public:
    eng::Bytes Result;

    void Write(const std::string& text)
    {
        size_t size = text.size();
        for (; size > 0x7F; size >>= 7)
            Result.push_back(static_cast<uint8_t>(size | 0x80));
        Result.push_back(static_cast<uint8_t>(size));
        Result.insert(Result.end(), text.begin(), text.end());
    }
    void Write(uint64_t number, int bytes)
    {
        for (int i = 0; i < bytes; ++i)
            Result.push_back(static_cast<uint8_t>(number >> (8 * i)));
    }
    void Write(const eng::Json& value)
    {
        using Kind = eng::Json::Kind;
        switch (value.kind()) {
        case Kind::Object:
            return WriteObject(value);
        case Kind::List:
            Result.push_back(2);
            Write(value.size(), 4);
            for (const eng::Json& item : value.items())
                Write(item);
            return;
        case Kind::Text:
            Result.push_back(3);
            return Write(value.asText());
        case Kind::Bool:
            Result.push_back(4);
            return Result.push_back(value.asBool());
        case Kind::Integer:
        case Kind::Float:
            Result.push_back(5);
            return WriteNumber(value);
        default:
            return Result.push_back(6);
        }
    }

private:
    void WriteObject(const eng::Json& object)
    {
        std::vector<const eng::Json::Member*> members;
        for (const eng::Json::Member& member : object.members())
            members.push_back(&member);
        std::ranges::sort(members, [](const auto* a, const auto* b) {
            return eng::compareUtf16(a->name, b->name) == std::strong_ordering::less;
        });
        Result.push_back(1);
        Write(members.size(), 4);
        for (const eng::Json::Member* member : members) {
            Write(member->name);
            Write(member->value);
        }
    }
    void WriteNumber(const eng::Json& json)
    {
        const double number = json.asFloat();
        if (!std::isfinite(number)
            || (json.kind() == eng::Json::Kind::Integer && std::abs(number) > LargestExactInteger))
            Fail("Inbox numbers must be finite and integers must fit the database's exact numeric range.");
        Write(std::bit_cast<uint64_t>(number == 0 ? 0. : number), 8); // -0 is 0
    }
};

} // namespace

eng::Bytes SignedBytes(
    const std::string& projectId, const InboxPlace& place, const std::string& keyId, const eng::Json& message)
{
    for (const std::string* text : {&projectId, &place.InboxId, &place.Generation, &keyId})
        if (eng::trimmed(*text).empty())
            Fail("Inbox signature context is incomplete.");
    eng::Json content = message;
    content.remove("signature");
    Writer writer;
    for (const std::string& text : {std::string(Context), projectId, place.InboxId, place.Generation})
        writer.Write(text);
    writer.Write(static_cast<uint64_t>(place.Sequence), 8);
    writer.Write(keyId);
    writer.Write(content);
    return writer.Result;
}

InboxSignature CheckSignature(
    const InboxKey& known, const std::string& projectId, const InboxPlace& place, const eng::Json& message)
{
    const eng::Json& signature = message["signature"];
    if (!signature.isObject() || !signature["keyId"].isText() || signature["keyId"].asText().empty())
        Fail("Inbox message signature is missing or malformed.");
    const std::string& keyId = signature["keyId"].asText();
    if (keyId != known.Id)
        return InboxSignature::UnknownKey;
    if (signature.size() != 2 || !signature["value"].isText())
        return InboxSignature::Invalid;
    const eng::RsaKey key(known.Modulus, known.Exponent);
    if (key.bits() < LeastBits)
        Fail("Inbox public keys must contain at least 2048 bits.");
    if (projectId.empty())
        Fail("Inbox signature context is incomplete.");
    try {
        const eng::Bytes value = eng::fromBase64(signature["value"].asText());
        return key.verifies(SignedBytes(projectId, place, keyId, message), value) ? InboxSignature::Valid
                                                                                  : InboxSignature::Invalid;
    } catch (const eng::Error&) { // no Base64, or a number that can't have been signed
        return InboxSignature::Invalid;
    }
}

} // namespace Corvane
