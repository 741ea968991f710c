#include "designer/LetterWriter.h"
#include "engine/data/Text.h"
#include "inbox/delivery/InboxRetention.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

const InboxPlace Place{"uid:anna", "g1", 7};

std::string BytesOf(const char* json)
{
    return std::string(eng::textOf(SignedBytes("game", Place, "key", eng::Json::parse(json))));
}

TEST(InboxSignature, CoversTheMessageWhateverItsForm)
{
    using namespace std::string_literals;
    const std::string head = "\x1B"
                             "Bastionfall inbox message 1\x04game\x08uid:anna\x02g1\7\0\0\0\0\0\0\0\x03key"s;
    EXPECT_EQ(BytesOf(R"({"b": [true, null], "a": "x", "signature": 1})"),
        head + "\1\2\0\0\0\1a\3\1x\1b\2\2\0\0\0\4\1\6"s);
    EXPECT_EQ(BytesOf(R"({"n": 1})"), head + "\1\1\0\0\0\1n\5\0\0\0\0\0\0\xF0\x3F"s);

    const std::pair<const char*, const char*> same[] = {{R"({"a": 5, "b": 0})", R"({"b": -0.0, "a": 5.0})"},
        {R"({"\uE000": 1, "\uD83D\uDE00": 2})", R"({"\uD83D\uDE00": 2, "\uE000": 1})"}};
    for (const auto& [one, other] : same)
        EXPECT_EQ(BytesOf(one), BytesOf(other)) << one;
    EXPECT_NE(BytesOf(R"({"x": {"signature": 1}})"), BytesOf(R"({"x": {}})"))
        << "only the outermost is left out";
    EXPECT_NO_THROW(BytesOf(R"({"n": 9007199254740991, "f": 1e300})"));
    EXPECT_THROW(BytesOf(R"({"n": 9007199254740992})"), eng::Error);
}

TEST(InboxSignature, HoldsForNoOtherMessageAndNoOtherPlace)
{
    static const InboxSigner signer = InboxSigner::Create();
    eng::Json good = eng::Json::parse(R"({"id": "1", "payload": {"count": 20}})");
    signer.Sign("game", Place, good);
    ASSERT_EQ(CheckSignature(signer.PublicKey(), "game", Place, good), InboxSignature::Valid);

    const auto check = [&](const char* why, auto&& change) {
        eng::Json message = good;
        InboxPlace place = Place;
        change(message, place);
        EXPECT_EQ(CheckSignature(signer.PublicKey(), "game", place, message), InboxSignature::Invalid) << why;
    };
    check("more gems", [](eng::Json& message, InboxPlace&) { message["payload"]["count"] = 21; });
    check("one more member", [](eng::Json& message, InboxPlace&) { message["readyAt"] = 0; });
    check("sent again", [](eng::Json&, InboxPlace& place) { place.Sequence = 8; });
    check("to somebody else", [](eng::Json&, InboxPlace& place) { place.InboxId = "uid:bert"; });
    check("to the inbox that came after it", [](eng::Json&, InboxPlace& place) { place.Generation = "g2"; });
    check("a member beside it", [](eng::Json& message, InboxPlace&) { message["signature"]["x"] = 1; });
    check("a byte short", [](eng::Json& message, InboxPlace&) {
        eng::Bytes value = eng::fromBase64(message["signature"]["value"].asText());
        value.pop_back();
        message["signature"]["value"] = eng::toBase64(value);
    });
    check("no Base64", [](eng::Json& message, InboxPlace&) { message["signature"]["value"] = "*"; });

    EXPECT_EQ(CheckSignature(signer.PublicKey(), "test", Place, good), InboxSignature::Invalid)
        << "to another game";

    eng::Json message = good;
    message["signature"] = eng::Json::object({{"keyId", "another"}, {"value", 7}});
    EXPECT_EQ(CheckSignature(signer.PublicKey(), "game", Place, message), InboxSignature::UnknownKey);
    for (const eng::Json& broken : {eng::Json(), eng::Json::object({{"keyId", 7}, {"value", ""}})}) {
        message["signature"] = broken;
        EXPECT_THROW(CheckSignature(signer.PublicKey(), "game", Place, message), eng::Error)
            << broken.toText();
    }
}

TEST(InboxRetention, EndsAtATimeOrWithAVersion)
{
    using enum InboxRetention;
    const eng::DateTime now(2026, 5, 26, 12);
    const auto time = [](const std::string& text) {
        return R"({"version": 1, "kind": "time", "expiresAt": ")" + text + "\"}";
    };
    const auto version = [](const std::string& text) {
        return R"({"version": 1, "kind": "gameVersion", "expiresFromVersion": ")" + text + "\"}";
    };
    const std::string later = time("2026-05-27"), past = time("2026-05-26T12:00:00Z"), unknown = "{}";
    const std::pair<std::string, InboxRetention> cases[] = {
        {"", Active},
        {past, Expired},
        {time("2026-05-26T12:00:01"), Active}, // UTC
        {time("2026-05-26T13:30:00.5+02:00"), Expired},
        {time("2026-05-26T10:30:00-02:00"), Active},
        {time("tomorrow"), Unknown},
        {version("1.2.3"), Expired},
        {version("1.2.3.5"), Active},
        {version("1.10"), Active},
        {version("1"), Unknown},
        {later + "," + unknown, Unknown},
        {unknown + "," + past, Expired},
    };
    for (const auto& [policy, expected] : cases)
        EXPECT_EQ(Evaluate(eng::Json::parse("[" + policy + "]"), now, "1.2.3.4"), expected) << policy;
    EXPECT_EQ(Evaluate({}, now, "1.2"), Active);
    EXPECT_EQ(Evaluate("for ever", now, "1.2"), Unknown);
}

} // namespace
} // namespace Corvane
