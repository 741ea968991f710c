/*
 * Parses JSON text, changes it and writes it back, with attention to what must survive unchanged
 * and where mistakes are reported. Two ways of parsing are used: the plain one and a stricter one
 * for authored files, which names the file and line and also refuses a name given twice in one
 * object.
 */
#include "engine/data/Json.h"

#include "engine/base/Error.h"
#include "engine/base/Log.h"

#include <gtest/gtest.h>
#include <limits>

namespace {

using namespace eng;

// Returns the message of the parser's error, or "none" if the text was accepted.
std::string errorOf(std::string_view text)
{
    try {
        Json::parseAuthored(text, "wall.json");
    } catch (const Error& error) {
        return error.what();
    }
    return "none";
}

TEST(Json, ReadsAndWritesValuesWithoutChangingThem)
{
    // Each text must come out of parsing and writing exactly as it went in.
    const char* const same[] = {
        R"({"b":1,"a":[true,false,null,"x"],"":{}})", // the order stays
        R"([9223372036854775807,-9223372036854775808,0])",
        R"([1.0,0.1,1e+20,-2.5,1.7976931348623157e+308,5e-324])", // whole floats keep their point
        R"(["\"\\\b\f\n\r\t\u0001/ä😀"])",
        R"("2024-05-01T10:00:00Z")", // dates are text
    };
    for (const char* text : same)
        EXPECT_EQ(Json::parse(text).toText(), text);

    // The first pair of escapes joins into one character; the later half without a partner becomes
    // the replacement character U+FFFD.
    EXPECT_EQ(Json::parse(R"("\u00e4\ud83d\ude00\ud83dx")").asText(), "ä😀\xEF\xBF\xBDx");
    // This is 2 to the power of 64, too large for an integer, so it is kept as a float.
    EXPECT_EQ(Json::parse("18446744073709551616").kind(), Json::Kind::Float);
    EXPECT_EQ(Json::parse("\xEF\xBB\xBF 1 ").asInteger(), 1);
    EXPECT_EQ(Json(0.1f).toText(), "0.1");
    // Raw text is put in as it stands, so its list stays on one line even in the indented style.
    EXPECT_EQ(Json::object({{"a", Json::list({1, Json::raw("[2, 3]")})}}).toText(JsonStyle::Indented),
        "{\n  \"a\": [\n    1,\n    [2, 3]\n  ]\n}");
}

TEST(Json, NamesFileAndLineOfEveryMistake)
{
    struct Case {
        const char *Text, *Place;
    };
    const Case cases[] = {
        {"", "wall.json:1"},
        {"{\"a\":1,\n\"b\" 2}", "wall.json:2"},
        {"[1,\n\n]", "wall.json:3"}, // no comma at the end
        {"[1]\n]", "wall.json:2"},
        {"{a:1}", "wall.json:1"},
        {"[01]", "wall.json:1"},
        {"[1.]", "wall.json:1"},
        {"[.5]", "wall.json:1"},
        {"1e999", "wall.json:1"},
        {"\"a\nb\"", "wall.json:1"}, // line breaks stand escaped
        {"\"\\u12\"", "wall.json:1"},
        {"\"\\x\"", "wall.json:1"},
        {"\"a", "wall.json:1"},
        {"nul", "wall.json:1"},
        {"{\"a\":{\"a\":1},\n\"a\":3}", "wall.json:2"},
    };
    // "wall.json:" and one digit are 11 characters, so the cases must keep their mistakes within
    // the first nine lines. A name may repeat inside a nested object, as the last case has it, but
    // not beside itself.
    for (const Case& c : cases)
        EXPECT_EQ(errorOf(c.Text).substr(0, 11), c.Place) << c.Text << ": " << errorOf(c.Text);
    EXPECT_NE(errorOf(std::string(100'000, '[')), "none"); // and the stack holds
    EXPECT_THROW(Json::parse("{\"a\":\n\"x\"}")["a"].asInteger(), Error);
}

TEST(Json, ComparesByContent)
{
    const Json json = Json::parse(R"({"a":1,"b":{"c":[1,2]}})");
    // The order of names in an object doesn't count, unlike the order in a list, and 1 differs
    // from 1.0.
    EXPECT_EQ(json, Json::parse("{\n\"b\":{\"c\":[1,2]},\n\"a\":1}"));
    EXPECT_NE(json, Json::parse(R"({"a":1,"b":{"c":[2,1]}})"));
    EXPECT_NE(json, Json::parse(R"({"a":1.0,"b":{"c":[1,2]}})"));
    EXPECT_NE(json, Json::parse(R"({"a":1})"));
}

TEST(Json, ChangesCopiesWithoutTheOriginal)
{
    // The plain parser accepts the double "x"; the later value, 3, is the one found.
    const Json original = Json::parse(R"({"Waves":[{"Amount":1}],"x":2,"x":3})");
    Json copy = original;
    copy["Waves"].items()[0]["Amount"] = 5;
    // Names that are missing are made on the way, and add turns the new value into a list.
    copy["New"]["Deep"].add("text");
    EXPECT_TRUE(copy.remove("x"));
    // The first removal leaves no "x" behind, although the text had two.
    EXPECT_FALSE(copy.remove("x"));
    EXPECT_EQ(copy.toText(), R"({"Waves":[{"Amount":5}],"New":{"Deep":["text"]}})");
    EXPECT_EQ(original["x"].asInteger(), 3);
    // The path belongs to this very value inside the document; a value from elsewhere has an empty
    // path.
    EXPECT_EQ(original.pathOf(original["Waves"].at(0)["Amount"]), "Waves[0].Amount");
    EXPECT_EQ(original.pathOf(copy), "");
    // Looking up a missing name in a constant document gives null, so lookups can be chained.
    EXPECT_TRUE(original["missing"]["deeper"].isNull());
    EXPECT_EQ(original.find("WAVES"), nullptr);
    EXPECT_NE(original.find("WAVES", NameMatch::IgnoreCase), nullptr);
}

TEST(Json, WritesNumbersWithoutEndAsZeroAndSaysWhere)
{
    std::string said;
    // The listener writes to a local string, so the former one has to be put back before the test
    // ends.
    const LogListener before = setLogListener([&](LogLevel, const std::string& text) { said += text; });
    const Json json = Json::object({{"Speed", Json::list({std::numeric_limits<double>::infinity()})}});
    // JSON has no way to write infinity, so 0 stands in its place and the log tells the path.
    EXPECT_EQ(json.toText(), R"({"Speed":[0]})");
    setLogListener(before);
    EXPECT_NE(said.find("Speed[0]"), std::string::npos);
}

} // namespace
