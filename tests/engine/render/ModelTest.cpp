/*
 * Reads the game's models and a small crane written out below, and checks joints, clips, messages
 * and recoloured variants. The fixture builds Files and Scenes anew for each test. The joint test
 * is one running story: each pose, scale and turn stays in force for the lines after it, so their
 * order matters.
 */
#include "engine/render/ModelRenderer.h"

#include "engine/data/Files.h"
#include "engine/objects/Scene.h"
#include "engine/render/Palette.h"

#include <gtest/gtest.h>

namespace {

using namespace eng;

struct ModelTest : testing::Test {
    Files files{{}};
    Scenes scenes;

    static void expectNear(Vec3 a, Vec3 b)
    {
        EXPECT_LT(glm::distance(a, b), 0.001f) << a.x << " " << a.y << " " << a.z;
    }
};

TEST_F(ModelTest, EveryModelOfTheGameCanBeRead)
{
    const std::vector<std::string> models = assetFiles().list("models/*.json");
    // Guards against an empty list, with which the loop below would pass without having read
    // anything.
    ASSERT_GT(models.size(), 100u);
    for (const std::string& path : models) {
        const auto model = readModel(assetFiles().readText(path), path);
        EXPECT_FALSE(model->mesh.isEmpty()) << path;
        for (const ModelClip& clip : model->clips)
            EXPECT_GT(clip.seconds(), 0) << path << " " << clip.name();
    }
}

// The body leans forward by 90 degrees; the arm on it is turned about y, then hangs one further along its own
// x.
constexpr const char* Crane = R"({"parts": [
    {"name": "body", "pos": [0, 2, 0], "rot": [90, 0, 0]},
    {"name": "plank", "parent": "body", "shape": "box", "size": [1, 1, 1], "pos": [0, 1, 0], "rot": [0, 90, 0], "color": "leaf-dark"},
    {"name": "arm", "parent": "plank", "pos": [1, 0, 0]}],
    "clips": {"swing": {"sec": 2, "loop": true, "keys": {"arm": {"pos": [[0, 0, 0, 0], [1, 4, 0, 0]], "rot": [[0, 0, 0, 0], [1, 0, 360, 0]]}}}}})";

TEST_F(ModelTest, JointsStandWhereTheirPartsLeadAndFollowClipsAndChanges)
{
    Object& object = create("Crane");
    object.setPosition({10, 0, 0});
    auto& crane = object.add<ModelRenderer>();
    crane.setModel(AssetRef<Model>(readModel(Crane, "crane")));
    const int body = crane.joint("body"), arm = crane.joint("arm");
    EXPECT_EQ(crane.joint("plank"), -1) << "bodies are no joints";

    // Up (0, 1, 0) of the leaning body is ahead in the world; the plank's x is the body's -z, which is up.
    expectNear(crane.jointPosition(arm), {10, 3, 1});
    // Keys are added to the part's own place: halfway to 4 is 2, plus the 1 at rest makes 3 above
    // the body's height of 2. The key times 0 and 1 are shares of the clip's 2 seconds.
    crane.model()->clip("swing")->pose(1, crane.pose()); // half the time, half the way
    expectNear(crane.jointPosition(arm), {10, 5, 1});
    // The turn from 0 to 360 goes through the angles between; blended as rotations, both ends
    // would be equal and the arm would stand still.
    expectNear(Vec3(crane.jointMatrix(arm) * Vec4(1, 0, 0, 0)), {0, -1, 0}); // turned by 180 degrees
    // The clip loops, yet pose doesn't wrap the time: it holds the last key, 2 + 1 + 4 = 7.
    crane.model()->clip("swing")->pose(9, crane.pose()); // beyond its end
    expectNear(crane.jointPosition(arm), {10, 7, 1});

    // Stretches the body along its own y, which points ahead, so the plank moves from 1 to 2 while
    // the arm's height stays.
    crane.scaleJoint(body, {1, 2, 1});
    expectNear(crane.jointPosition(arm), {10, 7, 2});
    // The turn cancels the lean of 90 degrees, so the body stands upright: the plank is at 2 + 2 =
    // 4, and the arm's 5 now run along -z.
    crane.turnJoint(body, fromAngles({-90, 0, 0}));
    expectNear(crane.jointPosition(arm), {10, 4, -5});
    // Hiding draws what hangs below the joint together in its own place, the body's (10, 2, 0).
    crane.showJoint(body, false);
    expectNear(crane.jointPosition(arm), {10, 2, 0}); // nothing below it can be seen
}

TEST_F(ModelTest, MistakesAreNamed)
{
    // Gives the message of an Error, or "none" if nothing was thrown. Exceptions of other types
    // pass through and fail the test.
    const auto messageOf = [](const auto& read) -> std::string {
        try {
            read();
        } catch (const Error& error) {
            return error.what();
        }
        return "none";
    };
    EXPECT_EQ(messageOf([] { readPalette(R"({"leaf": "#00FF00", "plum": "leaf"})"); }),
        "palette.json: plum is \"leaf\", no colour like #FFC53A");
    for (const char* seconds : {"-1", "0", "601", "9e18"}) {
        std::string crane = Crane;
        // Swaps the one character of the clip's length. The clips stand in the fifth line of the
        // text, hence the 5 in the message.
        crane.replace(crane.find("2, \"loop\""), 1, seconds);
        EXPECT_EQ(messageOf([&] { readModel(crane, "models/crane.json"); }),
            "models/crane.json:5: clip swing must last more than 0 seconds, and 600 at most");
    }
    std::string crane = Crane;
    crane.replace(crane.find("[1, 4"), 2, "[0"); // two at once: the arm would be nowhere
    EXPECT_EQ(messageOf([&] { readModel(crane, "models/crane.json"); }),
        "models/crane.json:5: each key must be later than the one before it");
    // A tone is given where the hue leaf is to be replaced. The message names the variant first
    // and then the model it was made from.
    const char* variant = R"({"model": "tree", "recolour": {"leaf": "gold-light"}})";
    EXPECT_TRUE(messageOf([&] {
        readModel(variant, "models/autumn.json");
    }).starts_with("models/autumn.json: models/tree.json:"));
}

TEST_F(ModelTest, AVariantSwapsHuesAndKeepsTheirTones)
{
    const auto colourOf = [](const char* text) {
        const MeshVertex vertex = readModel(text, "a variant")->mesh.vertices().back();
        return Colour{vertex.colour[0] / 255.f, vertex.colour[1] / 255.f, vertex.colour[2] / 255.f, 1}
            .toText();
    };
    // The tree's last part is its light top.
    EXPECT_EQ(
        colourOf(R"({"model": "tree", "recolour": {"leaf": "gold"}})"), paletteColour("gold-light").toText());
    // An entry for the exact name goes before the one for its hue: leaf-light becomes ink, not
    // gold-light.
    EXPECT_EQ(colourOf(R"({"model": "tree", "recolour": {"leaf": "gold", "leaf-light": "ink"}})"),
        paletteColour("ink").toText());
}

} // namespace
