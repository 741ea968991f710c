/*
 * Draws a small scene of known colours and compares single pixels, so light, ink, materials,
 * layers and joints are checked through the whole renderer. SetUp builds ground, sun, camera and
 * two blocks; each test changes something and calls at(), which draws a new frame before it reads.
 * Unless a test alters them, C8C8C8 is the lit top of a block, 646464 the lit ground and 404040
 * the ground in shadow.
 */
#include "engine/data/DescribedJson.h"
#include "engine/data/Files.h"
#include "engine/objects/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Device.h"
#include "engine/render/JointLink.h"
#include "engine/render/MainLight.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ModelRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/render/Solid.h"

#include <gtest/gtest.h>

namespace {

using namespace eng;

/// A white block of 2 x 2 x 2, and beside it a smaller one that hangs on a joint.
std::shared_ptr<Model> makeBlocks()
{
    auto model = std::make_shared<Model>();
    // The hand hangs on joint 0, three units along x, which is where the small block appears.
    model->joints = {{"", -1, {}}, {"hand", 0, {Vec3(3, 0, 0)}}};
    model->bounds = {{1, 1, 0}, {3, 1, 1}};
    for (const uint8_t joint : {0, 1}) {
        const float size = joint == 0 ? 2 : 1;
        const Solid solid{.size = Vec3(size), .outline = {}};
        // Both lists must hold the same triangles in the same order, since they are paired by
        // index below.
        const auto plain = solid.triangles(0), grown = solid.triangles(1);
        for (size_t i = 0; i < plain.size(); ++i) {
            std::array<Mesh::Corner, 3> corners;
            // Lifting by half the size sets the base at height 0. The second value is the step
            // from the plain corner to the grown one, along which the ink can spread.
            for (size_t k = 0; k < 3; ++k)
                corners[k] = {plain[i][k] + Vec3(0, size / 2, 0), grown[i][k] - plain[i][k]};
            model->mesh.add(corners, {.colour = {}, .joint = joint, .part = joint});
        }
    }
    return model;
}

/// A grey ground of 16 x 16 units seen from above, 4 pixels a unit. The sun stands in the west, 45 degrees
/// high.
struct FieldTest : testing::Test {
    Files files{{}};
    Scenes scenes;
    Device device{{"", {64, 64}, 1}};
    Renderer renderer{device};
    Camera* camera = nullptr;
    MainLight* sun = nullptr;
    ModelRenderer* blocks = nullptr;

    void SetUp() override
    {
        Scene& scene = scenes.open("Field");
        scenes.setActive(scene);
        scene.ambient = scene.shadow = {0.5f, 0.5f, 0.5f, 1};
        Object& eye = create("Eye");
        eye.setAngles({90, 0, 0});
        eye.setPosition({0, 50, 0});
        camera = &eye.add<Camera>();
        camera->setSize(8);
        Object& light = create("Sun");
        light.setForward({1, -1, 0});
        sun = &light.add<MainLight>();
        sun->setColour({0.4f, 0.4f, 0.4f, 1});
        // The ground is 50 units from the camera, so fog that begins at 100 leaves the colours
        // alone.
        sun->setFog(100, 200);

        auto ground = std::make_shared<Mesh>();
        ground->add({-9, 0, -9}, {-9, 0, 9}, {9, 0, 9}, {0.5f, 0.5f, 0.5f, 1});
        ground->add({-9, 0, -9}, {9, 0, 9}, {9, 0, -9}, {0.5f, 0.5f, 0.5f, 1});
        create("Ground").add<MeshRenderer>().setMesh(ground);
        blocks = &create("Blocks").add<ModelRenderer>();
        blocks->setModel(AssetRef<Model>(makeBlocks()));
    }

    /// The colour over a point of the ground, as two hexadecimal digits of its red, green and blue.
    std::string at(float x, float z)
    {
        renderer.draw({}, {});
        const Vec3 point = camera->worldToScreen({x, 0, z});
        // Screen points count y from the bottom and picture rows from the top, hence 63 - y. The
        // cut drops the leading # and the alpha.
        return device.picture()
            .at(static_cast<int>(point.x), 63 - static_cast<int>(point.y))
            .toText()
            .substr(1, 6);
    }
};

TEST_F(FieldTest, ShowsSunShadowAndInk)
{
    // White facing up: 0.5 + 0.4 x cos 45 = 0.783; the grey ground has half of it, in the shadow 0.25.
    EXPECT_EQ(at(0, 0), "C8C8C8");
    EXPECT_EQ(at(-6, 0), "646464");
    // At 45 degrees a block 2 high throws its shadow from its edge at x = 1 to x = 3, and this
    // point is in the middle.
    EXPECT_EQ(at(2, 0), "404040") << "the shadow of the block, which falls to the east";
    sun->setHasShadows(false);
    EXPECT_EQ(at(2, 0), "646464");
    blocks->object().setPosition({0, 2, 0}); // ink lies behind its body: here, under it
    blocks->setOutline(10); // 0.6 units wide
    // The body ends at -1 and the ink at -1.6, so this point is in the ink and the next one just
    // past it.
    EXPECT_EQ(at(-1.4f, 0), "2A1A3E");
    EXPECT_EQ(at(-1.8f, 0), "646464");
}

TEST_F(FieldTest, LosesTheLightOfOtherWorldsWithThem)
{
    const std::string own = at(0, 0);
    Object& marsh = create("Marsh");
    // With a black sun the ambient colour is all that lights the white block, so the pixel names
    // the world in force.
    fromJson(Json::parse(R"({"ambient": "#00FF00", "shadowColour": "#00FF00", "colour": "#000000"})"),
        marsh.add<MainLight>());
    EXPECT_EQ(at(0, 0), "00FF00");
    Object& snow = create("Snow");
    fromJson(Json::parse(R"({"ambient": "#FFFFFF", "shadowColour": "#FFFFFF", "colour": "#000000"})"),
        snow.add<MainLight>());
    // Snow must stay in force here: a light that leaves early must not bring back the values from
    // before it came.
    marsh.setActive(false); // the first that came goes first
    EXPECT_EQ(at(0, 0), "FFFFFF");
    snow.setActive(false);
    EXPECT_EQ(at(0, 0), own);
}

TEST_F(FieldTest, MaterialsChangeTheirOwnersOnly)
{
    const PropertyId hit("_HitColor"), emission("_EmissionColor"), dissolved("_DissolveAmount");
    sun->setHasShadows(false);
    Object& twin = copy(blocks->object());
    twin.setPosition({0, 0, 5});
    blocks->own()->setColour(hit, {1, 0, 0, 0.5f});
    // Half of white turns red: red stays C8, while green and blue fall to 64.
    EXPECT_EQ(at(0, 0), "C86464");
    EXPECT_EQ(at(0, 5), "C8C8C8");

    auto& other = *twin.get<ModelRenderer>();
    other.setMaterials(blocks->materials()); // shared on purpose
    // After sharing, the first owner still writes to the materials both use, so these two changes
    // show on both blocks. Alpha 0 removes the red, and a tenth of blue adds 25 to C8, giving E1.
    blocks->own()->setColour(hit, {1, 0, 0, 0});
    blocks->own()->setColour(emission, {0, 0, 1, 0.1f});
    EXPECT_EQ(at(0, 0), "C8C8E1");
    EXPECT_EQ(at(0, 5), "C8C8E1");

    // Asking for its own materials now parts the twin from the shared ones: it dissolves to bare
    // ground and the first block stays.
    other.own()->setNumber(dissolved, 1);
    EXPECT_EQ(at(0, 5), "646464");
    EXPECT_EQ(at(0, 0), "C8C8E1");
}

TEST_F(FieldTest, TranslucentBodiesShowTheGroundButNotTheirInside)
{
    sun->setHasShadows(false);
    blocks->setOutline(0);
    blocks->setColour({1, 1, 1, 0.5f});
    // A second layer of the block's own faces would push this closer to C8.
    EXPECT_EQ(at(0, 0), "969696"); // half of C8 and 64
}

TEST_F(FieldTest, CamerasShowTheirLayersAndTellWhoWasSeen)
{
    sun->setHasShadows(false);
    blocks->object().setLayer(3);
    // Every bit but the fourth, which belongs to layer 3.
    camera->setLayers({~8u});
    EXPECT_EQ(at(0, 0), "646464");
    // Tells about the latest draw, so at() has to come first.
    EXPECT_FALSE(blocks->wasVisible());
    camera->setLayers(LayerMask::all());
    EXPECT_EQ(at(0, 0), "C8C8C8");
    EXPECT_TRUE(blocks->wasVisible());
    blocks->object().setPosition({40, 0, 0});
    EXPECT_EQ(at(0, 0), "646464");
    EXPECT_FALSE(blocks->wasVisible());
}

TEST_F(FieldTest, ObjectsFollowAndLeadJoints)
{
    sun->setHasShadows(false);
    Object& ring = create("Ring", &blocks->object());
    // With false the object follows the joint, and is in place at once; with true, below, it leads
    // the joint.
    ring.add<JointLink>().tie("hand", false);
    EXPECT_EQ(ring.position(), Vec3(3, 0, 0));

    Object& aim = create("Aim", &blocks->object());
    auto& lead = aim.add<JointLink>();
    lead.tie("hand", true);
    aim.setLocalScale({4, 1, 1}); // the small block now reaches from 1 to 5
    // Carries the leading object's scale over to the joint before the frame is drawn.
    scenes.lateUpdate();
    EXPECT_EQ(at(4.5f, 0), "C8C8C8");
    // Without its leader the joint returns to rest, where the small block ends at 3.5.
    aim.setActive(false);
    EXPECT_EQ(at(4.5f, 0), "646464");
}

TEST_F(FieldTest, CamerasTurnPointsIntoEachOther)
{
    Camera::setWindowSize({200, 400});
    camera->setView({0.5f, 0, 0.5f, 0.5f}); // the lower right quarter, 100 x 200 pixels: it sees 8 x 16 units
    const auto near = [](Vec3 a, Vec3 b) { return glm::distance(a, b) < 0.001f; };
    const Vec3 world(2, 10, -4); // up on the screen is z
    // Across, 0.5 + 2 / 8 = 0.75; up, 0.5 - 4 / 16 = 0.25; the depth is 50 - 10 = 40. On the
    // screen that is 100 + 75 = 175 and 0.25 * 200 = 50.
    EXPECT_TRUE(near(camera->worldToViewport(world), {0.75f, 0.25f, 40}));
    EXPECT_TRUE(near(camera->worldToScreen(world), {175, 50, 40}));
    EXPECT_TRUE(near(camera->screenToWorld({175, 50, 40}), world));
    // The camera looks straight down, so the ray meets the ground at the same x and z.
    EXPECT_TRUE(near(*camera->screenRay({175, 50}).atHeight(0), {2, 0, -4}));
}

} // namespace
