/*
 * Checks where layouts put their children and how sizes follow. Each table case builds its own
 * group or parent in the fixture's canvas, arranges it and lets a frame() pass, since layouts work
 * then or in layoutNow() and not when a size is set. Places are read as areas in the parent,
 * counted from its lower left corner, so the first row of a group has the greatest y. The reading
 * direction outlasts a test, so the one that changes it puts it back.
 */
#include "UiTest.h"
#include "engine/data/DescribedJson.h"
#include "engine/text/ReadingDirection.h"
#include "engine/ui/LayoutGroups.h"

namespace {

using namespace eng;

struct LayoutTest : UiTest {
    // Takes inactive and left out children too, in the order of the children; each of them needs a
    // rectangle.
    static std::vector<Rect> places(const Object& parent)
    {
        std::vector<Rect> places;
        for (const Object* child : parent.children())
            places.push_back(Rectangle::of(*child)->areaInParent());
        return places;
    }
};

TEST_F(LayoutTest, PlacesRowsColumnsAndGrids)
{
    using Places = std::vector<Rect>;
    struct Case {
        const char* why;
        std::function<void(Object& group)> arrange; // 300 x 200, with children of 50 x 40 and 30 x 20
        Places places;
    };
    const auto element = [](Object& group, int child) -> LayoutElement& {
        return group.child(child)->getOrAdd<LayoutElement>();
    };
    const Case cases[] = {
        {"a row begins at the top left", [](Object& group) { group.add<RowLayout>().setSpacing(10); },
            {{0, 160, 50, 40}, {60, 180, 30, 20}}},
        {"padding and alignment",
            [](Object& group) {
                auto& row = group.add<RowLayout>();
                // The order is left, bottom, right, top: the children end at 300 - 30 = 270, so
                // begin at 270 - 80 = 190, and their middle is at 20 + 140 / 2 = 90.
                row.setPadding({10, 20, 30, 40}); // 260 x 140 remain
                row.setAlignment(HorizontalAlignment::Right, VerticalAlignment::Middle);
            },
            {{190, 70, 50, 40}, {240, 80, 30, 20}}},
        {"a column runs down", [](Object& group) { group.add<ColumnLayout>().setSpacing(10); },
            {{0, 160, 50, 40}, {0, 130, 30, 20}}},
        {"stretched children share the room",
            [](Object& group) { group.add<RowLayout>().setStretch(true, true); },
            {{0, 0, 150, 200}, {150, 0, 150, 200}}},
        {"the flexible one takes what is left",
            [&](Object& group) {
                group.add<RowLayout>();
                element(group, 1).setFlexible({1, -1});
            },
            {{0, 160, 50, 40}, {50, 180, 250, 20}}},
        {"too little room takes from what isn't needed",
            [&](Object& group) {
                group.add<RowLayout>();
                // 300 + 30 is 30 too much. Only this child may shrink, down to 100, so it gives
                // all 30 and gets 270.
                element(group, 0).setPreferred({300, 40});
                element(group, 0).setMinimum({100, 40});
            },
            {{0, 160, 270, 40}, {270, 180, 30, 20}}},
        {"one fits its contents up to a limit",
            [&](Object& group) {
                group.add<RowLayout>();
                element(group, 0).setPreferred({120, 40});
                // A 0 sets no limit: the width is cut from 120 to 80, the height stays 40.
                eng::fromJson(eng::Json::parse(R"({"most": {"x": 80, "y": 0}})", "a limit"),
                    group.child(0)->add<FitContent>());
            },
            {{0, 160, 80, 40}, {80, 180, 30, 20}}},
        {"left out and inactive ones take no room",
            [&](Object& group) {
                group.add<RowLayout>();
                element(group, 0).setLeftOut(true);
                // Copied while still active; the copy is the only one in the row and begins at 0,
                // while the other two stay where they were made.
                copy(*group.child(1), &group);
                group.child(1)->setActive(false);
            },
            {{0, 0, 50, 40}, {0, 0, 30, 20}, {0, 180, 30, 20}}},
        {"a grid with one column",
            [](Object& group) {
                auto& grid = group.add<GridLayout>();
                grid.setCell({100, 50}, {5, 6});
                grid.setColumns(1);
            },
            {{0, 150, 100, 50}, {0, 94, 100, 50}}},
        {"a grid that would rather have more columns than a second row",
            [](Object& group) {
                auto& grid = group.add<GridLayout>();
                grid.setCell({200, 50}, {0, 0});
                // Two rows are not allowed, so the second cell opens a second column. Two cells of
                // 200 in 300 shrink to 300 / 400 = 0.75 of their size: 150 x 37.5.
                eng::fromJson(
                    eng::Json::parse(R"({"columns": 1, "rows": 1, "mostGrowth": 1})", "a grid"), grid);
            },
            {{0, 162.5f, 150, 37.5f}, {150, 162.5f, 150, 37.5f}}},
        {"cells that grow until they fill the width",
            [](Object& group) {
                auto& grid = group.add<GridLayout>();
                grid.setCell({100, 50}, {0, 0});
                // Growth may go up to 9, but the width ends it at 300 / 200 = 1.5: 100 x 50
                // becomes 150 x 75.
                grid.setMostGrowth(9);
            },
            {{0, 125, 150, 75}, {150, 125, 150, 75}}},
        {"five in even rows of at most four",
            [](Object& group) {
                for (int more = 0; more < 3; ++more)
                    copy(*group.child(0), &group);
                auto& grid = group.add<GridLayout>();
                grid.setCell({50, 50}, {10, 0});
                grid.setAlignment(HorizontalAlignment::Centre, VerticalAlignment::Top);
                // 3 + 2 instead of 4 + 1. Each row is centred for itself: (300 - 170) / 2 = 65 and
                // (300 - 110) / 2 = 95.
                eng::fromJson(eng::Json::parse(R"({"columns": 4, "evenRows": true})", "a grid"), grid);
            },
            {{65, 150, 50, 50}, {125, 150, 50, 50}, {185, 150, 50, 50}, {95, 100, 50, 50},
                {155, 100, 50, 50}}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.why);
        Rectangle& group = createElement("group", canvas.object());
        group.setSize({300, 200});
        for (const Vec2 size : {Vec2(50, 40), Vec2(30, 20)}) {
            Rectangle& child = createElement("child", group.object());
            child.setAnchors(Vec2(0), Vec2(0));
            child.setOffsets(Vec2(0), size);
        }
        c.arrange(group.object());
        frame();
        EXPECT_EQ(places(group.object()), c.places);
    }
}

TEST_F(LayoutTest, MirrorsRowsAndGridsInALanguageThatIsReadFromTheRight)
{
    setReadsFromRight(true);
    Rectangle& group = createElement("group", canvas.object());
    group.setSize({300, 200});
    for (const Vec2 size : {Vec2(50, 40), Vec2(30, 20)})
        createElement("child", group.object()).setSize(size);
    auto& row = group.object().add<RowLayout>();
    row.setSpacing(10);
    // The left padding moves to the right with the row: it begins at 300 - 20 = 280, so the
    // children are at 280 - 50 = 230 and 230 - 10 - 30 = 190.
    row.setPadding({20, 0, 0, 0});
    frame();
    EXPECT_EQ(places(group.object()), (std::vector<Rect>{{230, 160, 50, 40}, {190, 180, 30, 20}}));
    destroy(&row);
    frame();
    group.object().add<GridLayout>().setCell({100, 50}, {0, 0});
    frame();
    EXPECT_EQ(places(group.object()), (std::vector<Rect>{{200, 150, 100, 50}, {100, 150, 100, 50}}));
    setReadsFromRight(false);
}

TEST_F(LayoutTest, KeepsTheAspect)
{
    struct Case {
        const char* why;
        AspectKind kind;
        Vec2 size; // from 100 x 30, in a parent of 300 x 200, with a ratio of 2
    };
    // With the ratio of 2 the parent's height of 200 would need 400 in width: to fit, 300 x 150 is
    // taken, to cover, 400 x 200.
    const Case cases[] = {
        {"the height follows", AspectKind::HeightFollows, {100, 50}},
        {"the width follows", AspectKind::WidthFollows, {60, 30}},
        {"all of it is seen", AspectKind::FitsIntoParent, {300, 150}},
        {"all of the parent is covered", AspectKind::CoversParent, {400, 200}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.why);
        Rectangle& parent = createElement("parent", canvas.object());
        parent.setSize({300, 200});
        Rectangle& child = createElement("child", parent.object());
        child.setSize({100, 30});
        child.object().add<FitAspect>().set(c.kind, 2);
        frame();
        EXPECT_EQ(child.size(), c.size);
    }
}

TEST_F(LayoutTest, FollowsItsContentsThroughAllLevels)
{
    Rectangle& column = createElement("column", canvas.object());
    column.setSize({500, 500});
    column.object().add<ColumnLayout>();
    column.object().add<FitContent>();
    Rectangle& row = createElement("row", column.object());
    // 5 on each side: 100 x 30 becomes 110 x 40 here, and the column around it takes the same
    // size. Without the child just 10 x 10 of padding is left.
    row.object().add<RowLayout>().setPadding(Vec4(5));
    row.object().add<FitContent>();
    Rectangle& child = createElement("child", row.object());
    child.setSize({100, 30});
    frame();
    EXPECT_EQ(column.size(), Vec2(110, 40));
    child.setSize({200, 60});
    EXPECT_EQ(column.size(), Vec2(110, 40)); // waits for step 9
    Canvases::current().layoutNow();
    EXPECT_EQ(column.size(), Vec2(210, 70));
    child.object().setActive(false);
    frame();
    EXPECT_EQ(column.size(), Vec2(10, 10));
}

/// Counts how often its size was new.
class SizeHearer final : public Component {
    DESCRIBED(SizeHearer, Component)
public:
    int m_count = 0;

private:
    void resized() override { ++m_count; }
};

TEST_F(LayoutTest, TellsNewSizesAndLaysOutOnceMoreBeforeDrawing)
{
    static Rectangle* s_Child;
    Rectangle& row = createElement("row", canvas.object());
    row.stretch();
    row.object().add<RowLayout>();
    auto& hearer = row.object().add<SizeHearer>();
    s_Child = &createElement("first", row.object());
    Rectangle& second = createElement("second", row.object());
    frame();
    EXPECT_EQ(hearer.m_count, 1);
    frame();
    row.setPosition({7, 7});
    frame();
    EXPECT_EQ(hearer.m_count, 1);
    // 540 x 900 makes the height the limit, so the canvas and the stretched row get wider than
    // 1080.
    Canvases::current().setScreen(eng::Rect{0, 0, 540, 900});
    frame();
    EXPECT_EQ(hearer.m_count, 2);

    // Runs after the frame's layout, which must then be done again: otherwise the second child
    // would still stand beside the old width.
    Canvases::current().beforeDraw.add(+[] { s_Child->setSize({400, 100}); });
    frame();
    EXPECT_EQ(second.areaInParent().x, 400);
}

} // namespace
