/*
 * Checks canvases and what lies on them: where rectangles end up, when pictures are recorded
 * again, in which order they are drawn and which element gets a finger. Tests build a small tree
 * below the fixture's canvas, change it, let a frame() pass where the result needs one, and read
 * rectangles, paint lists or heard calls. At first a canvas unit is half a pixel, so sizes are
 * given in units while fingers are fed in pixels. In a table, a case may start from what the one
 * before it left.
 */
#include "UiTest.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Block.h"
#include "engine/ui/Button.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/Group.h"

namespace {

using namespace eng;

using CanvasTest = UiTest;

TEST_F(CanvasTest, RectanglesFollowTheirParentsAtOnce)
{
    // A screen of 540 x 960 pixels for 1080 x 1920 units: positions in the canvas are halved to
    // get pixels.
    EXPECT_FLOAT_EQ(canvas.scaleFactor(), 0.5f);
    EXPECT_EQ(canvas.rectangle().size(), Vec2(1080, 1920));

    Rectangle& panel = createElement("panel", canvas.object());
    panel.setAnchors({0, 1}, {1, 1});
    panel.setOffsets({40, -300}, {-40, -100});
    Rectangle& child = createElement("child", panel.object());
    // Hangs on the lower right corner of the panel with its own lower right corner: its left edge
    // is at 1000 - 10 - 100 = 890.
    child.setAnchors({1, 0}, {1, 0});
    child.setPivot({1, 0});
    child.setPosition({-10, 20});
    child.setSize({100, 50});
    EXPECT_EQ(panel.size(), Vec2(1000, 200));
    EXPECT_EQ(child.areaInParent(), (Rect{890, 20, 100, 50}));
    EXPECT_EQ(child.corners()[2], Vec3(1030 / 2.f, (1620 + 70) / 2.f, 0)); // top right, in pixels
    EXPECT_EQ(
        child.toLocal({515, 820}), Vec2(0, 0 + 0)); // the pivot: right edge, 20 above the panel's lower one

    // The smaller of 1080 / 1080 and 1440 / 1920 is taken, so the canvas keeps its 1920 in height
    // and gets 1080 / 0.75 = 1440 in width. No frame() is needed: the panel is at once 1440 - 80 =
    // 1360 wide.
    Canvases::current().setScreen(eng::Rect{0, 0, 1080, 1440}); // the height limits: 0.75
    EXPECT_EQ(canvas.rectangle().size(), Vec2(1440, 1920));
    EXPECT_EQ(panel.size(), Vec2(1360, 200));
    child.setSize(Axis::Horizontal, 300);
    EXPECT_EQ(child.areaInParent(), (Rect{1050, 20, 300, 50}));
    child.object().setPosition({0, 0, 0});
    EXPECT_EQ(child.object().position(), Vec3(0));
    EXPECT_EQ(child.size(), Vec2(300, 50));
}

TEST_F(CanvasTest, RecordsOnlyWhatChanged)
{
    Image& image = element<Image>(canvas.object(), {0, 0, 100, 100});
    Canvas& inner = element<Canvas>(canvas.object(), {0, 200, 100, 100});
    Image& innerImage = element<Image>(inner.object(), {0, 0, 10, 10});
    // The first recording has to be over before versions are compared, or the case without a
    // change would count it.
    frame();
    struct Case {
        const char* why;
        std::function<void()> change;
        int outer, inner; // new pictures
    };
    // The cases build on each other: the same colour is the same only after the case before it,
    // and the image that is moved to the inner canvas is reordered and destroyed there, which
    // leaves the outer picture alone.
    const Case cases[] = {
        {"nothing changed", [] {}, 0, 0},
        {"a colour", [&] { image.setColour(rgb(0xFF0000)); }, 1, 0},
        {"the same colour", [&] { image.setColour(rgb(0xFF0000)); }, 0, 0},
        {"a place", [&] { image.rectangle().setPosition({5, 5}); }, 1, 0},
        {"a nested canvas moves as it is", [&] { inner.rectangle().setPosition({5, 5}); }, 0, 0},
        {"an element of it", [&] { innerImage.object().setLocalScale(Vec3(2)); }, 0, 1},
        {"switched off", [&] { innerImage.object().setActive(false); }, 0, 1},
        {"moved to the other canvas", [&] { image.object().setParent(&inner.object()); }, 1, 1},
        {"drawn in another order", [&] { image.object().setFirst(); }, 0, 1},
        {"gone", [&] { destroy(&image.object()); }, 0, 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.why);
        const uint64_t outerBefore = canvas.picture().version, innerBefore = inner.picture().version;
        c.change();
        frame();
        EXPECT_EQ(canvas.picture().version - outerBefore, c.outer);
        EXPECT_EQ(inner.picture().version - innerBefore, c.inner);
    }
}

TEST_F(CanvasTest, TellsShadersWhereInTheirGraphicTheyDraw)
{
    element<Image>(canvas.object(), {0, 0, 100, 100});
    const AssetRef<Material> material(std::make_shared<Material>("shine"));
    const auto sprite = std::make_shared<Sprite>();
    sprite->size = {40, 40};
    sprite->borders = {10, 10, 10, 10};
    Image& cut = element<Image>(canvas.object(), {300, 200, 100, 50});
    cut.setOverrideSprite(sprite);
    cut.setMaterial(material);
    Image& line = element<Image>(canvas.object(), {0, 0, 0.0001f, 80});
    line.setMaterial(material);
    frame();
    // Four corners for the plain image, nine slices of four for the one with borders, four for the
    // line. Corner 2 of a quad is its upper right one.
    const std::vector<PaintVertex>& corners = canvas.picture().vertices;
    ASSERT_EQ(corners.size(), 4 + 9 * 4 + 4);
    const auto placeOf
        = [&](size_t corner) { return Vec2(corners[corner].detail.z, corners[corner].detail.w); };
    EXPECT_EQ(placeOf(2), Vec2(0)) << "of no use to the common shader";
    EXPECT_EQ(placeOf(4), Vec2(0));
    // A border of 10 in an image of 100 x 50 ends at 10 / 100 across and 10 / 50 up.
    EXPECT_NEAR(placeOf(4 + 2).x, 0.1f, 1e-5f) << "the corner of the first slice";
    EXPECT_NEAR(placeOf(4 + 2).y, 0.2f, 1e-5f);
    EXPECT_EQ(placeOf(4 + 8 * 4 + 2), Vec2(1));
    EXPECT_LT(placeOf(4 + 9 * 4 + 2).x, 0.001f) << "without a width";
    EXPECT_EQ(placeOf(4 + 9 * 4 + 2).y, 1);
}

TEST_F(CanvasTest, DrawsNestedCanvasesInTheirPlaceOrByTheirOrder)
{
    element<Image>(canvas.object(), {0, 0, 100, 100});
    Canvas& inner = element<Canvas>(canvas.object(), {0, 0, 100, 100});
    element<Image>(inner.object(), {0, 0, 100, 100});
    element<Image>(canvas.object(), {0, 0, 100, 100});
    Canvas& second = create("second").add<Canvas>();
    second.setOrder(-1);
    frame();
    // Lists the pictures from the first drawn to the last. The outer one comes twice while the
    // inner canvas lies between its two images, and once when the inner one has an order of its
    // own and no longer splits it.
    const auto order = [] {
        std::vector<const PaintList*> canvases;
        for (const PaintPart& part : Canvases::current().overlays())
            canvases.push_back(part.list);
        return canvases;
    };
    EXPECT_EQ(
        order(), (std::vector{&second.picture(), &canvas.picture(), &inner.picture(), &canvas.picture()}));
    inner.setOrder(5);
    frame();
    EXPECT_EQ(order(), (std::vector{&second.picture(), &canvas.picture(), &inner.picture()}));
}

TEST_F(CanvasTest, GivesClicksToTheTopmostElementThatTakesThem)
{
    // Static, as the handlers are plain function pointers and can capture nothing; set to 0 here
    // since a static outlives the test.
    static int s_Low, s_High;
    s_Low = s_High = 0;
    Button& low = element<Image>(canvas.object(), {0, 0, 200, 200}).object().add<Button>();
    Rectangle& view = createElement("view", canvas.object());
    view.stretch();
    view.object().add<ClipArea>();
    Group& group = view.object().add<Group>();
    Button& high = element<Image>(view.object(), {0, 0, 200, 200}).object().add<Button>();
    low.clicked.add(+[] { ++s_Low; });
    high.clicked.add(+[] { ++s_High; });
    element<Image>(high.object(), {50, 50, 100, 100}); // an icon without handlers: its parent hears

    struct Case {
        const char* why;
        std::function<void()> change;
        int low, high;
    };
    // The cases run on one tree, so where a setting would spoil the next case, that case takes it
    // back first. An alpha of 0 stays, as it stops no pointers.
    const Case cases[] = {
        {"the later sibling lies above", [] {}, 0, 1},
        {"switched off it still covers", [&] { high.setInteractable(false); }, 0, 0},
        {"so it does in a group", [&] { high.setInteractable(true), group.setInteractable(false); }, 0, 0},
        {"a group that takes no pointers",
            [&] { group.setInteractable(true), group.setTakesPointers(false); }, 1, 0},
        {"invisible things take pointers", [&] { group.setTakesPointers(true), group.setAlpha(0); }, 0, 1},
        {"cut off by the view",
            [&] {
                // The view now begins at 150, right of the tap at 100. The button is moved to 150
                // - 50 = 100, so that only the cut keeps the tap from it and lets it through to
                // the lower one.
                view.setOffsets({150, 0}, {0, 0});
                high.rectangle().setPosition({-50, 100});
            },
            1, 0},
        {"a closed canvas", [&] { canvas.setTakesPointers(false); }, 0, 0},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.why);
        c.change();
        s_Low = s_High = 0;
        tap({50, 50}); // 100, 100 in the canvas
        EXPECT_EQ(s_Low, c.low);
        EXPECT_EQ(s_High, c.high);
    }
}

TEST_F(CanvasTest, HoldsAFingerUntilWhatItPressedHasGone)
{
    using Phase = PointerEvent::Phase;
    Image& screen = element<Image>(canvas.object(), {0, 0, 200, 200});
    const auto isHeld = [] { return Input::current().isOverUI(1); };
    feed(Phase::Down, {50, 50});
    EXPECT_TRUE(isHeld());
    feed(Phase::Move, {300, 300});
    EXPECT_TRUE(isHeld()) << "it only slid off";
    screen.object().setActive(false);
    frame();
    EXPECT_FALSE(isHeld());
    feed(Phase::Up, {300, 300});
    screen.object().setActive(true);
    feed(Phase::Down, {300, 300});
    EXPECT_FALSE(isHeld()) << "a new press beside it";
    feed(Phase::Move, {50, 50});
    EXPECT_TRUE(isHeld());
    feed(Phase::Up, {50, 50});
}

/// Writes down what it hears.
class Hearer final : public Component,
                     public PointerEnterHandler,
                     public PointerLeaveHandler,
                     public PointerDownHandler,
                     public PointerUpHandler,
                     public PointerClickHandler {
    DESCRIBED(Hearer, Component)
public:
    // Shared by hearers and draggers, so that one string shows the order of calls across both; it
    // has to be cleared before each case.
    static inline std::string s_Heard;
    void pointerEntered(PointerData&) override { s_Heard += "enter "; }
    void pointerLeft(PointerData&) override { s_Heard += "leave "; }
    void pointerDown(PointerData&) override { s_Heard += "down "; }
    void pointerUp(PointerData& pointer) override { s_Heard += pointer.isDragging ? "up-dragging " : "up "; }
    void pointerClicked(PointerData&) override { s_Heard += "click "; }
};

class Dragger final : public Component, public DragHandler {
    DESCRIBED(Dragger, Component)
    void dragBegan(PointerData&) override { Hearer::s_Heard += "begin "; }
    void dragged(PointerData& pointer) override
    {
        Hearer::s_Heard += "drag" + std::to_string(int(pointer.movement.x)) + " ";
    }
    void dragEnded(PointerData&) override { Hearer::s_Heard += "end "; }
};

TEST_F(CanvasTest, TellsPressesAndDragsApart)
{
    using enum PointerEvent::Phase;
    Image& list = element<Image>(canvas.object(), {0, 0, 1000, 200});
    list.object().add<Dragger>();
    element<Image>(list.object(), {0, 0, 200, 200}).object().add<Hearer>();
    frame();
    struct Case {
        const char* why;
        std::vector<std::pair<PointerEvent::Phase, float>> steps; // x in pixels
        const char* heard;
    };
    // The hearer ends at 100 pixels and the list at 500. Moves of 5 and 7 pixels are still
    // presses, 20 is a drag. Then the pressed element gets its release before the first movement
    // goes to the list, and no click follows. A click also needs the release to be on the element,
    // so 102 gives none.
    const Case cases[] = {
        {"a click", {{Down, 50}, {Up, 52}}, "enter down up click leave "},
        {"trembling is no drag", {{Down, 50}, {Move, 55}, {Up, 50}}, "enter down up click leave "},
        {"the list takes the drag", {{Down, 50}, {Move, 70}, {Move, 75}, {Up, 75}},
            "enter down begin up-dragging drag20 drag5 end leave "},
        {"released elsewhere", {{Down, 95}, {Move, 102}, {Up, 102}}, "enter down leave up "},
        {"taken away by the system", {{Down, 50}, {Cancel, 50}}, "enter down up leave "},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.why);
        Hearer::s_Heard.clear();
        for (const auto& [phase, x] : c.steps)
            feed(phase, {x, 50});
        EXPECT_EQ(Hearer::s_Heard, c.heard);
    }
}

TEST_F(CanvasTest, LiesInTheWorldBeforeItsCamera)
{
    Camera& camera = create("camera").add<Camera>();
    camera.setSize(19);
    camera.object().setLocalAngles({42, 0, 0});
    camera.object().setPosition({5, 40, -10});
    canvas.setSpace(CanvasSpace::Camera);
    // 270 of 1080 and 480 of 1920 units are 135 x 240 pixels, so 134, 239 lies just inside and
    // 136, 100 just outside.
    Image& image = element<Image>(canvas.object(), {0, 0, 270, 480}); // the lower left quarter of the view
    frame();
    EXPECT_EQ(Canvases::current().topmost({134, 239}).element, &image);
    EXPECT_EQ(Canvases::current().topmost({136, 100}).element, nullptr);
    const Vec3 corner = camera.worldToViewport(image.rectangle().corners()[2]);
    EXPECT_NEAR(corner.x, 0.25f, 0.0001f);
    EXPECT_NEAR(corner.y, 0.25f, 0.0001f);
    EXPECT_NEAR(corner.z, 10, 0.0001f);

    Object& enemy = create("enemy");
    enemy.setPosition(camera.viewportToWorld({0.75f, 0.75f, 50}));
    Canvas& bar = createElement("bar", enemy).object().add<Canvas>();
    bar.setSpace(CanvasSpace::World);
    bar.rectangle().setSize({100, 100});
    bar.object().setLocalPosition(Vec3(0));
    bar.object().setRotation(camera.object().rotation());
    bar.object().setLocalScale(Vec3(0.01f));
    Image& fill = element<Image>(bar.object(), {0, 0, 100, 100});
    frame();
    EXPECT_EQ(Canvases::current().topmost({540 * 0.75f + 1, 960 * 0.75f + 1}).element, &fill);
}

TEST_F(CanvasTest, DrawsSpritesAmongItsElements)
{
    element<Image>(canvas.object(), {0, 0, 100, 100});
    Object& sprite = createElement("sprite", canvas.object()).object();
    sprite.setLocalScale(Vec3(100)); // sprites have 100 pixels a unit
    const auto white
        = std::make_shared<Texture>(Int2(1, 1), Texture::Format::Colours, std::vector<uint8_t>(4, 255));
    // 8 canvas units wide: 8 pixels / 100 a unit x 100 scale. From the middle at 540, 960 the
    // upper right corner is 4 units away, which is 2 pixels.
    sprite.add<SpriteRenderer>().setSprite(std::make_shared<Sprite>(white, Rect{0, 0, 1, 1}, Vec2(8)));
    element<Image>(canvas.object(), {0, 0, 100, 100});
    frame();
    const auto parts = Canvases::current().overlays();
    ASSERT_EQ(parts.size(), 3);
    EXPECT_EQ(parts[0].list, &canvas.picture());
    EXPECT_EQ(parts[2].list, &canvas.picture());
    ASSERT_EQ(parts[1].list->vertices.size(), 4);
    EXPECT_EQ(parts[1].list->vertices[2].position, Vec3(270 + 2, 480 + 2, 0)); // in pixels, half as many

    // The sprite has a list of its own, which is filled anew in place: parts[1] still points to it
    // after the frame, and the outer picture keeps its version.
    const uint64_t version = canvas.picture().version;
    sprite.get<SpriteRenderer>()->setColour(rgb(0xFF0000));
    frame();
    EXPECT_EQ(canvas.picture().version, version);
    EXPECT_EQ(parts[1].list->vertices[0].colour, 0xFF0000FF);
}

TEST_F(CanvasTest, DrawsTheBarsOfManyEnemiesTogether)
{
    for (int i = 0; i < 6; ++i) {
        Canvas& bar = createElement("bar", create("enemy")).object().add<Canvas>();
        bar.setSpace(CanvasSpace::World);
        bar.rectangle().setSize({100, 20});
        bar.object().setLocalPosition({i, 0, 0});
        bar.object().setLocalScale(Vec3(0.5f));
        element<Block>(bar.object(), {0, 0, 100, 20});
        // Two of the six get another order, which makes a second part, yet the corners of all six
        // lie in the first part's list.
        if (i >= 4)
            bar.setOrder(1);
    }
    frame();
    const auto parts = Canvases::current().inWorld();
    ASSERT_EQ(parts.size(), 2); // by order
    const PaintList& picture = *parts[0].list;
    EXPECT_EQ(picture.commands.size(), 2); // the first is empty
    ASSERT_EQ(picture.vertices.size(), 6 * 4);
    // The second bar is at 1. Corners reach one unit beyond the edge, 50 + 1 and 10 + 1, and the
    // scale of 0.5 is already in them, as it is in the half sizes 25 and 5 of the detail.
    EXPECT_EQ(picture.vertices[4].position, Vec3(1 - 0.5f * 51, -0.5f * 11, 0));
    EXPECT_EQ(picture.vertices[4].detail, Vec4(25, 5, 5, 0));
    EXPECT_EQ(picture.styles[0].outline, 2.5f);
}

TEST_F(CanvasTest, CopiesKeepTheirPlace)
{
    Image& image = element<Image>(canvas.object(), {10, 20, 30, 40});
    Image& twin = copy(image, &canvas.object());
    EXPECT_EQ(twin.rectangle().areaInParent(), (Rect{10, 20, 30, 40}));
    EXPECT_EQ(twin.object().components().size(), 2);
}

} // namespace
