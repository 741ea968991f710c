/*
 * Patches settings with JSON, computes such patches from two states, and compares whole payloads.
 * Small setting types made for these tests go through ApplyItem, DiffSetting and
 * WithoutSharedItems, and the results are compared as short texts or as JSON. A patch names just
 * what changes, so most cases ask what happens to the values it leaves out.
 */
#include "settings/SettingsPayload.h"

#include "TestGame.h"
#include "engine/assets/AssetRef.h"
#include "engine/data/DescribedJson.h"
#include "engine/data/OrderedMap.h"
#include "settings/SettingsCollection.h"
#include "settings/SettingsLoadPatcher.h"

namespace Corvane {
namespace {

using eng::Json;

// A list element with an ID, by which a patch can find it again wherever it stands in the list.
struct CampWave {
    DESCRIBED(CampWave)
    FIELD(std::string, ID);
    // The defaults show in elements which a patch adds: a new wave with Size 4 alone reads 4/1.
    FIELD(int, Size) = 1;
    FIELD(int, Speed) = 1;
    FIELD(eng::AssetAddress, Flag);
};
using CampPrices = eng::OrderedMap<std::string, int>;

class CampSetting final : public SettingObject {
    DESCRIBED(CampSetting, SettingObject)
public:
    FIELD(int, Tents) = 3;
    // Both parts differ from zero, so a patch of y alone shows whether x is kept.
    FIELD(eng::Vec2, Place) { 1, 2 };
    FIELD(std::vector<CampWave>, Waves);
    FIELD(CampPrices, Prices);
    FIELD(eng::AssetAddress, Picture);
};

// Makes a setting with a fresh id, the given waves and two prices; Tents and Place keep their
// defaults, since the JSON doesn't name them. The waves must be the text of a JSON list, because
// they are pasted into the object as they are.
CampSetting Camp(const std::string& waves)
{
    CampSetting camp;
    camp.SetGuid(eng::Guid::random());
    eng::fromJson(Json::parse(R"({"Waves": )" + waves + R"(, "Prices": {"wood": 1, "stone": 2}})"), camp);
    return camp;
}

// Writes ID:Size/Speed and a blank for each wave in list order, so one comparison covers order,
// number and values. A wave without an ID begins with the colon.
std::string WavesOf(const CampSetting& camp)
{
    std::string text;
    for (const CampWave& wave : camp.Waves)
        text += wave.ID + ":" + std::to_string(wave.Size) + "/" + std::to_string(wave.Speed) + " ";
    return text;
}

TEST(SettingsPayload, ListsKeepWhatAPatchDoesNotName)
{
    const eng::Engine engine({});
    const char* const named = R"([{"ID": "a", "Size": 5, "Speed": 2}, {"ID": "b", "Size": 6, "Speed": 3}])";
    const char* const unnamed = R"([{"Size": 5, "Speed": 2}, {"Size": 6, "Speed": 3}])";
    struct Case {
        const char *Why, *Before, *Patch, *After;
    };
    // The list takes the order and length of the patch. {"ID": "b", "Size": 9} finds b with 6/3,
    // changes its Size and keeps its Speed, so b:9/3 remains and a goes. When an ID comes twice it
    // can't tell the elements apart, and places count instead: the first b lands on what was a and
    // keeps its 5/2.
    const Case cases[] = {
        {"found by its id, the other one goes", named, R"([{"ID": "b", "Size": 9}])", "b:9/3 "},
        {"a new order", named, R"([{"ID": "b"}, {"ID": "a"}])", "b:6/3 a:5/2 "},
        {"by places without ids", unnamed, R"([{"Size": 9}])", ":9/2 "},
        {"one id twice: by places", named, R"([{"ID": "b"}, {"ID": "b"}])", "b:5/2 b:6/3 "},
        {"more than there were", named, R"([{"ID": "a"}, {"ID": "c", "Size": 4}])", "a:5/2 c:4/1 "},
        {"none", named, "[]", ""},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        CampSetting camp = Camp(c.Before);
        // The patch carries an ID that isn't the setting's own, and ApplyItem doesn't report that
        // as a problem.
        const std::string patch = R"({"ID": "x", "Waves": )" + std::string(c.Patch) + "}";
        EXPECT_TRUE(ApplyItem(Json::parse(patch), camp).empty());
        EXPECT_EQ(WavesOf(camp), c.After);
    }
}

TEST(SettingsPayload, WhatDoesNotFitKeepsItsValue)
{
    const eng::Engine engine({});
    CampSetting camp = Camp(R"([{"ID": "a", "Size": 5}])");
    const eng::Guid id = camp.GetGuid();
    // One bad value doesn't stop the rest: Place is still patched, and as the patch has y alone,
    // (1, 2) becomes (1, 9). The foreign ID doesn't replace the guid.
    const std::vector<std::string> problems = ApplyItem(
        Json::parse(R"({"ID": "other", "Tents": "many", "Waves": 7, "Prices": {"gold": 1}, "Place": {"y": 9},
            "Picture": "../../secret", "Unknown": 1})"),
        camp);
    EXPECT_EQ(problems.size(), 4u);
    EXPECT_EQ(camp.Tents, 3);
    EXPECT_EQ(WavesOf(camp), "a:5/1 ");
    EXPECT_EQ(camp.Prices.size(), 2u);
    EXPECT_EQ(camp.Place, eng::Vec2(1, 9));
    EXPECT_EQ(camp.GetGuid(), id);
    EXPECT_EQ(camp.Picture.text(), "") << "nothing but the game's own assets";
}

TEST(SettingsPayload, ADifferenceMakesTheOneOfTheOther)
{
    const eng::Engine engine({});
    const CampSetting before = Camp(R"([{"ID": "a", "Size": 5}])");
    // The copy has the same guid, so both describe one setting at two times.
    CampSetting after = before;
    // Without a change there is no difference at all, not an empty object.
    EXPECT_FALSE(DiffSetting(DescribeSetting(before), DescribeSetting(after)));
    after.Place.y = 7;
    after.Waves.push_back({"b", 2, 2, eng::AssetAddress("icons/camp")});
    after.Prices.erase("wood");
    after.Prices["gold"] = 4;
    const std::optional<Json> difference = DiffSetting(DescribeSetting(before), DescribeSetting(after));
    ASSERT_TRUE(difference);
    // An object is compared part by part, so x is missing here because it stayed the same.
    EXPECT_EQ((*difference)["Place"], Json::parse(R"({"y": 7.0})"));
    EXPECT_FALSE(difference->find("Tents"));
    CampSetting patched = before;
    EXPECT_TRUE(ApplyItem(*difference, patched).empty());
    // Compares the descriptions, which shows that the difference carries the new wave, the removed
    // price and the added one.
    EXPECT_EQ(DescribeSetting(patched), DescribeSetting(after));

    const SettingsPayload payload{{}, {*difference}};
    const std::string id = before.GetId();
    // Paths start with the setting's id. Place is followed down to its changed part, while Waves
    // and Prices are named as a whole.
    EXPECT_EQ(payload.GetTouchedPaths(),
        (std::vector<std::string>{id + "/Place/y", id + "/Waves", id + "/Prices"}));
}

TEST(SettingsPayload, ExperimentsNameWhatOnlyTheyHave)
{
    const Json before = Json::parse(R"({"ID": "r", "Price": 5, "Size": 1, "Cut": {"Low": 1, "High": 2}})");
    // Everybody and Now are members without their braces, laid over the same base setting. Kept
    // lists paths that must be written even where the value is the base one.
    struct Case {
        const char *Why, *Everybody, *Now;
        KeptPaths Kept;
        const char* Difference; // none: nothing
    };
    // In the first case Price is 4 for everybody and in the experiment, so just Size is named, 3
    // against the base 1. In the fourth everybody has 4 and the experiment 5, which is also the
    // base value: it counts as old and is dropped, unless Kept has r/Price. A kept path may lead
    // to one part, as r/Cut/Low, or to the whole object.
    const Case cases[] = {
        {"everybody has it", R"("Price": 4)", R"("Price": 4, "Size": 3)", {}, R"("Size": 3)"},
        {"everybody has another", R"("Price": 4)", R"("Price": 3)", {}, R"("Price": 3)"},
        {"a part of an object", R"("Cut": {"Low": 7, "High": 2})", R"("Cut": {"Low": 7, "High": 8})", {},
            R"("Cut": {"High": 8})"},
        {"an old value doesn't undo a new one", R"("Price": 4)", R"("Price": 5)", {}, nullptr},
        {"but for who wants it to", R"("Price": 4)", R"("Price": 5)", {"r/Price"}, R"("Price": 5)"},
        {"a part is kept", "", R"("Cut": {"Low": 1, "High": 2})", {"r/Cut/Low"}, R"("Cut": {"Low": 1})"},
        {"all of it is kept", "", R"("Cut": {"Low": 1, "High": 2})", {"r/Cut"},
            R"("Cut": {"Low": 1, "High": 2})"},
    };
    // Adds the comma only if members follow, so that an empty text still gives valid JSON with the
    // ID alone.
    const auto item = [](const std::string& members) {
        return Json::parse(R"({"ID": "r")" + (members.empty() ? "" : ", " + members) + "}");
    };
    for (const Case& c : cases) {
        const Json theirs = item(c.Everybody), now = item(c.Now);
        // Both sides are laid over the base first, so that whole settings are compared and not
        // bare patches.
        const auto difference
            = DiffSetting(before, WithItem(before, &now), WithItem(before, &theirs), c.Kept);
        EXPECT_EQ(difference, c.Difference ? std::optional(item(c.Difference)) : std::nullopt) << c.Why;
    }
}

TEST(SettingsPayload, LeavesOutWhatTwoShare)
{
    // The collection and "same" are equal on both sides, which makes the count 2; their places in
    // the lists don't matter. "other" differs in A and stays on both sides. "twice" stands twice
    // on the left, so it has no single partner and stays as well.
    const auto [left, right, count] = WithoutSharedItems(
        SettingsPayload::Parse(R"({"collection": {"ID": "c", "A": 1}, "settings": [{"ID": "same", "A": 1},
            {"ID": "other", "A": 1}, {"ID": "twice", "A": 1}, {"ID": "twice", "A": 1}]})"),
        SettingsPayload::Parse(R"({"collection": {"ID": "c", "A": 1}, "settings": [{"ID": "other", "A": 2},
            {"ID": "same", "A": 1}, {"ID": "twice", "A": 1}]})"));
    EXPECT_EQ(count, 2);
    // The expected payload goes through Parse and ToText too, so spacing in the literals doesn't
    // count.
    EXPECT_EQ(left.ToText(),
        SettingsPayload::Parse(
            R"({"settings": [{"ID": "other", "A": 1}, {"ID": "twice", "A": 1}, {"ID": "twice", "A": 1}]})")
            .ToText());
    EXPECT_EQ(right.ToText(),
        SettingsPayload::Parse(R"({"settings": [{"ID": "other", "A": 2}, {"ID": "twice", "A": 1}]})")
            .ToText());
}

TEST(SettingsPayload, RefusesWhatIsNone)
{
    // Broken JSON, a list in place of the object, a key with the wrong capital, and a number or a
    // list where the other kind belongs. The capital matters, because a mistyped key would
    // otherwise pass as an empty payload.
    for (const char* text :
        {"half a {", "[]", R"({"Settings": []})", R"({"settings": 5})", R"({"collection": []})"})
        EXPECT_THROW(SettingsPayload::Parse(text), eng::Error) << text;
    // Nothing to change is a valid payload, not an error.
    EXPECT_TRUE(SettingsPayload::Parse("").IsEmpty());
    EXPECT_TRUE(SettingsPayload::Parse("{}").IsEmpty());
}

} // namespace
} // namespace Corvane
