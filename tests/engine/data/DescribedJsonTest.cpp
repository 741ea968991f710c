/*
 * Turns described classes into JSON and back, and checks what happens to values that are absent,
 * unknown or don't fit. The small classes below declare their fields with macros, and the
 * converter finds names, types and base classes through these. TestWall gathers the kinds of field
 * under test, and its hook after reading can refuse the finished object. Options then change the
 * field order, the matching of names, what is left out and whether a misfit throws or is noted.
 */
#include "engine/data/Curve.h"
#include "engine/data/Guid.h"
#include "engine/data/JsonConverter.h"
#include "engine/data/OrderedMap.h"

#include <gtest/gtest.h>

namespace eng {

// The gap before 5 tells a number from a position: Slate is written as 5, or as its name when
// names are asked for.
ENUMERATION(TestStone, Granite, Slate = 5)

struct TestReward {
    DESCRIBED(TestReward)
    virtual ~TestReward() = default;
    FIELD(int, Amount) = 1;
};
struct TestChest final : TestReward {
    DESCRIBED(TestChest, TestReward)
    FIELD(std::string, Key);
};
struct TestPlace {
    DESCRIBED(TestPlace)
    FIELD(Vec2, At) = Vec2(1, 2);
    // Eight bits, so that a number such as 300 is out of range.
    FIELD(int8_t, Small) = 3;
};

struct TestGrid {
    DESCRIBED(TestGrid)
    FIELD(Int2, Square) { 0 };
};

class TestWall final : public TestPlace {
    DESCRIBED(TestWall, TestPlace)
public:
    using Prices = OrderedMap<std::string, int>;
    FIELD(TestStone, Stone) = TestStone::Slate;
    FIELD(float, Speed) = 0.1f;
    FIELD(std::vector<TestPlace>, Places);
    // Declared as the base class; when it holds a TestChest, the JSON needs a "$type" to tell
    // which class to make.
    FIELD(std::shared_ptr<TestReward>, Reward);
    FIELD(Prices, Cost);
    FIELD(std::optional<int>, Limit);
    FIELD(Guid, Id, eng::storedAs("ID"));
    // Left alone in both directions under savedOnly; without that option it is written and read
    // like the others.
    FIELD(int, Cached, eng::notSaved) = 7;
    // A plain member without a description: it stays out of the JSON and counts how often the hook
    // ran.
    int Read = 0;

private:
    // The reader calls this once the fields are in. An error thrown here counts as a problem of
    // the whole object, not of one field.
    void afterReading()
    {
        ++Read;
        if (Cached < 0)
            throw Error(ErrorKind::InvalidData, "a cache below 0");
    }
};

} // namespace eng

namespace {

using namespace eng;

// Gives the message of the error that reading ends with, or "none" if it succeeds.
std::string errorOf(const char* json, const JsonOptions& options = {})
{
    try {
        fromJson<TestWall>(Json::parse(json), options);
    } catch (const Error& error) {
        return error.what();
    }
    return "none";
}

TEST(DescribedJson, WritesFieldsInOrderAndReadsThemBack)
{
    TestWall wall;
    wall.Places.resize(1);
    auto chest = std::make_shared<TestChest>();
    chest->Key = "iron";
    wall.Reward = chest;
    wall.Cost["slate"] = 2;
    wall.Cost["granite"] = 1;
    wall.Id = *Guid::parse("00112233-4455-6677-8899-aabbccddeeff");
    // Fields of the base class come first here, and Cached is missing because of savedOnly.
    const std::string text = toJson(wall, {.savedOnly = true}).toText();
    EXPECT_EQ(text,
        R"({"At":{"x":1.0,"y":2.0},"Small":3,"Stone":5,"Speed":0.1,"Places":[{"At":{"x":1.0,"y":2.0},"Small":3}],)"
        R"("Reward":{"$type":"TestChest","Amount":1,"Key":"iron"},"Cost":{"slate":2,"granite":1},"Limit":null,)"
        R"("ID":"00112233-4455-6677-8899-aabbccddeeff"})");

    const auto twin = fromJson<TestWall>(Json::parse(text));
    EXPECT_EQ(toJson(twin), toJson(wall));
    EXPECT_EQ(twin.Read, 1);
    // Now the class's own fields lead and Stone is a name. The first 37 characters end just inside
    // the quote that opens the next field's name.
    EXPECT_EQ(
        toJson(wall, {.ownFieldsFirst = true, .namesClass = true, .enumerations = EnumerationForm::Name})
            .toText()
            .substr(0, 37),
        R"({"$type":"TestWall","Stone":"Slate",")");
}

TEST(DescribedJson, ReadsOverAnObjectOnlyWhatIsThere)
{
    TestWall wall;
    wall.Reward = std::make_shared<TestChest>();
    // Kept to see whether reading fills the reward in place or puts a new one there.
    const TestReward* reward = wall.Reward.get();
    wall.Places.resize(3);
    wall.Places[0].Small = 9;
    // Values stand at odds with the defaults on purpose: At lacks x, the unknown name must be
    // passed over, and the list comes wrapped in an object with "$values".
    fromJson(Json::parse(R"({"At":{"y":7},"Unknown":[1],"Stone":"Granite","Reward":{"Amount":4},
        "Places":{"$type":"List","$values":[{"At":null}]},"Cached":1,"Limit":2})"),
        wall, {.savedOnly = true});
    EXPECT_EQ(wall.At, Vec2(1, 7));
    EXPECT_EQ(wall.Stone, TestStone::Granite);
    // Without a "$type" the reward that is there is kept and its fields are read over.
    EXPECT_EQ(wall.Reward.get(), reward);
    EXPECT_EQ(reward->Amount, 4);
    ASSERT_EQ(wall.Places.size(), 1u); // a list is replaced, its elements are new
    // The old first element had 9; the new one starts from the default 3.
    EXPECT_EQ(wall.Places[0].Small, 3);
    EXPECT_EQ(wall.Cached, 7);
    EXPECT_EQ(wall.Limit, 2);

    // The namespace before the class name and the part after the comma are ignored. As the name
    // differs from the class now held, the chest is replaced by a TestReward.
    fromJson(Json::parse(R"({"speed":2,"REWARD":{"$type":"Corvane.Castle.TestReward, Game"}})"), wall,
        {.names = NameMatch::IgnoreCase});
    EXPECT_EQ(wall.Speed, 2);
    EXPECT_EQ(className(*wall.Reward), "TestReward");
    fromJson(Json::parse(R"({"Reward":null,"Limit":null})"), wall);
    EXPECT_FALSE(wall.Reward || wall.Limit);
}

TEST(DescribedJson, TellsFileLineAndPathOfWhatDoesNotFit)
{
    EXPECT_EQ(errorOf("{\"Places\":[{},\n{\"Small\":300}]}", {.source = "wall.json"}),
        "wall.json:2: Places[1].Small: 300 is out of range");
    EXPECT_EQ(errorOf(R"({"Speed":"fast"})"), "line 1: Speed: a text where a number belongs");
    // TestWall is a known class but doesn't derive from the field's declared class.
    EXPECT_EQ(errorOf(R"({"Reward":{"$type":"TestWall"}})"), "line 1: Reward: TestWall is no TestReward");
    EXPECT_EQ(
        errorOf(R"({"Stone":"Marble"})"), "line 1: Stone: unknown name \"Marble\": there are Granite, Slate");
    EXPECT_EQ(errorOf(R"({"ID":"x"})"), "line 1: ID: \"x\" is no id");
}

TEST(DescribedJson, TellsOfWholeNumbersTooLargeButKeepsWhatPlayersCanHave)
{
    const Json json = Json::parse(R"({"Square":{"x":3000000000,"y":4}})");
    EXPECT_THROW(fromJson<TestGrid>(json), Error);
    // With savedOnly the number is brought down to the largest int, 2147483647, instead of being
    // refused.
    EXPECT_EQ(fromJson<TestGrid>(json, {.savedOnly = true}).Square, Int2(INT32_MAX, 4));
}

TEST(DescribedJson, LeavesOutWhatDoesNotFitWhenAsked)
{
    // Given a list for problems, the reader notes each misfit there and goes on instead of
    // throwing.
    std::vector<JsonProblem> problems;
    const auto wall
        = fromJson<TestWall>(Json::parse(R"({"Speed":"fast","Small":1,"Cached":-1,"Cost":{"a":1,"b":"x"},
            "Places":[{"Small":5},7,{"Small":"x"},{"Small":6}]})"),
            {.problems = &problems});
    // A field whose value was refused keeps its default.
    EXPECT_EQ(wall.Speed, 0.1f);
    EXPECT_EQ(wall.Small, 1);
    // The 7 is no object, so that element is dropped. The one with the bad Small stays with its
    // default 3, which gives 5, 3 and 6.
    ASSERT_EQ(wall.Places.size(), 3u);
    EXPECT_EQ(wall.Places[0].Small * 100 + wall.Places[1].Small * 10 + wall.Places[2].Small, 536);
    EXPECT_EQ(wall.Cost.size(), 1u);
    std::string paths;
    for (const JsonProblem& problem : problems)
        paths += problem.path + ";";
    // Indexes count the elements in the JSON, dropped ones included, so the last bad element is
    // Places[2] although it ends up second in the list.
    EXPECT_EQ(paths, "Speed;Cost.b;Places[1];Places[2].Small;;"); // the last one is the object's own refusal
}

TEST(DescribedJson, MakesTheClassThatTheFileNames)
{
    const auto chest = makeFromJson<TestReward>(Json::parse(R"({"$type":"TestChest","Amount":3})"));
    EXPECT_EQ(className(*chest), "TestChest");
    EXPECT_EQ(chest->Amount, 3);
    // Without a "$type" the class asked for is made.
    EXPECT_EQ(className(*makeFromJson<TestReward>(Json::parse("{}"))), "TestReward");
    EXPECT_THROW(makeFromJson<TestReward>(Json::parse(R"({"$type":"Missing"})")), Error);
    EXPECT_THROW(makeFromJson<TestReward>(Json::parse(R"({"Amount":"x"})")), Error);
}

/// Ids as saved modules hold them.
struct IdInObject final : JsonConverter {
    bool takes(const ValueType& type, const Field*) const override
    {
        // The kind must be tested first, as the cast is valid for text values alone.
        return type.kind == ValueType::Kind::Text
            && static_cast<const TextValue&>(type).type() == typeid(Guid);
    }
    Json write(const ValueType&, const void* value, JsonWriter&) const override
    {
        // The pointer is sure to be a Guid, because takes() accepts no other type.
        return Json::object({{"I", static_cast<const Guid*>(value)->toShortText()}});
    }
    void read(const Json& json, const ValueType&, void* value, JsonReader&) const override
    {
        static_cast<Guid*>(value)->setText(json["I"].asText());
    }
};

TEST(DescribedJson, LetsTheFirstFittingConverterWriteAndRead)
{
    const IdInObject converter;
    // The options hold a pointer, so the converter has to outlive them.
    const JsonOptions options{.converters = {&converter}};
    TestWall wall;
    wall.Id = *Guid::parse("00112233-4455-6677-8899-aabbccddeeff");
    const Json json = toJson(wall, options);
    EXPECT_EQ(json["ID"].toText(), R"({"I":"MyIRAFVEd2aImaq7zN3u_w"})");
    EXPECT_EQ(fromJson<TestWall>(json, options).Id, wall.Id);
}

TEST(DescribedJson, KnowsTheEnginesOwnValues)
{
    const LayerMask allLayers = LayerMask::all();
    Curve curve = Curve::linear(0, 1, 2, 3);
    curve.postWrapMode = CurveWrap::PingPong;
    EXPECT_EQ(toJson(curve)["postWrapMode"].toText(), "2");
    // The keys span 0 to 2 and the end is mirrored, so 3 reads as 1, where the value is 2. This
    // shows that the wrap mode was read back too.
    EXPECT_EQ(fromJson<Curve>(toJson(curve)).at(3), 2);

    Box box{{1, 2, 3}, {4, 5, 6}};
    // Only y is given, so x, z and the extents must stay.
    fromJson(Json::parse(R"({"center":{"y":7}})"), box);
    EXPECT_EQ(
        toJson(box).toText(), R"({"center":{"x":1.0,"y":7.0,"z":3.0},"extents":{"x":4.0,"y":5.0,"z":6.0}})");
    // The value is passed without its static type, as a described type and an untyped pointer. All
    // bits set read as -1 in a signed number.
    EXPECT_EQ(toJson(valueType<LayerMask>(), &allLayers).toText(), "-1");
}

} // namespace
