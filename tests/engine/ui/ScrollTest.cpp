/*
 * Checks what scrolls, slides and switches: a scroll view with its bar, a recycling list, sliders
 * and toggles. Fingers are fed in pixels, two canvas units each, then positions, cells or told
 * values are read, often after some frames. It matters whether frames pass before a finger is
 * lifted: after a rest the content of a scroll view stays, without one it glides on. Handlers
 * write into strings that are emptied between checks, so that a check sees only what is new.
 */
#include "UiTest.h"
#include "engine/data/DescribedJson.h"
#include "engine/text/ReadingDirection.h"
#include "engine/ui/LayoutGroups.h"
#include "engine/ui/RecyclingList.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"

namespace {

using namespace eng;
using enum PointerEvent::Phase;

struct ScrollTest : UiTest {
    Image& view = element<Image>(canvas.object(), {0, 0, 400, 600});
    Rectangle& content = createElement("content", view.object());
    ScrollView& scroll = view.object().add<ScrollView>();

    ScrollTest()
    {
        content.setAnchors({0, 1}, {1, 1});
        content.setPivot({0.5f, 1});
        // 1600 in a view of 600 leaves 1000 to scroll. Held by its top edge, the content is at 0
        // there and at 1000 at its end, while the normalised position runs the other way, from 1
        // to 0.
        content.setSize({400, 1600});
        content.setPosition(Vec2(0));
        scroll.setContent(&content);
    }
    void frames(int count)
    {
        while (count-- > 0)
            frame();
    }
    void drag(float fromY, float toY) // in pixels, ending at rest
    {
        feed(Down, {100, fromY});
        feed(Move, {100, toY});
        // A rest before lifting the finger, so that no speed is left to glide with.
        frames(60);
        feed(Up, {100, toY});
    }
};

TEST_F(ScrollTest, KeepsTheContentOfItsTemplateToItsLastMoment)
{
    const ScrollView& inTemplate = copy(scroll, &canvas.object());
    destroy(&inTemplate.object());
    EXPECT_NE(inTemplate.content(), nullptr) << "tasks of a closing screen may still scroll";
}

TEST_F(ScrollTest, FollowsTheFingerAndComesBackWithinItsBounds)
{
    frame();
    EXPECT_EQ(scroll.normalisedPosition(), Vec2(0, 1));
    // Scrolling must only move what is already drawn: neither the view's canvas nor the content's
    // records anew.
    const uint64_t pictures = canvas.picture().version, inner = content.canvas()->picture().version;
    drag(100, 200);
    EXPECT_EQ(content.position(), Vec2(0, 200));
    EXPECT_FLOAT_EQ(scroll.normalisedPosition().y, 0.8f);
    EXPECT_EQ(canvas.picture().version, pictures);
    EXPECT_EQ(content.canvas()->picture().version, inner);

    feed(Down, {100, 290});
    // The finger asks for 400 units back from 200, but beyond the edge the content gives way less:
    // it ends between -200 and -50.
    feed(Move, {100, 90}); // 200 beyond the top
    EXPECT_LT(content.position().y, -50);
    EXPECT_GT(content.position().y, -200);
    feed(Up, {100, 90});
    frames(60);
    EXPECT_NEAR(content.position().y, 0, 0.01);

    feed(Down, {100, 100});
    feed(Move, {100, 150});
    feed(Up, {100, 150});
    frames(3);
    EXPECT_GT(content.position().y, 100); // glides on
    scroll.stop();
    const float stopped = content.position().y;
    frame();
    EXPECT_EQ(content.position().y, stopped);

    scroll.setNormalisedPosition(Axis::Vertical, 0);
    EXPECT_FLOAT_EQ(content.position().y, 1000);
    content.setSize({400, 300}); // fits: it rests at its pivot's side, the top
    frames(60);
    EXPECT_NEAR(content.position().y, 0, 0.01);
    EXPECT_EQ(scroll.normalisedPosition(), Vec2(0, 1));
}

TEST_F(ScrollTest, StaysAtItsPlaceWhenTheViewChangesItsSize)
{
    Image& row = element<Image>(content.object(), {0, 1000, 400, 100});
    // The row's middle is 1050 above the content's lower edge: a view of 600 starts at 750 of
    // 1000, one of 300 at 900 of 1300. So the normalised position has to change from 0.75 to about
    // 0.69 for the middle to stay.
    scroll.setNormalisedPosition(scroll.positionCentredOn(row.rectangle()));
    frame();
    view.rectangle().setSize({400, 300});
    frame();
    const Vec2 middle = view.rectangle().area().centre();
    EXPECT_NEAR(view.object().toLocal(row.object().toWorld(Vec3(row.rectangle().area().centre(), 0))).y,
        middle.y, 0.01);

    scroll.setNormalisedPosition(Axis::Vertical, 0);
    frame();
    view.rectangle().setSize({400, 500});
    frame();
    EXPECT_FLOAT_EQ(scroll.normalisedPosition().y, 0) << "the end stays in sight";
}

TEST_F(ScrollTest, BeginsAtTheRightOnlyOnceWhereItIsReadFromThere)
{
    setReadsFromRight(true);
    content.object().add<RowLayout>();
    content.setAnchors({0, 0}, {0, 1});
    content.setPivot({0, 0.5f});
    content.setSize({1000, 600});
    content.setPosition(Vec2(0));
    scroll.setContent(&content);
    scroll.setAxes(true, false);
    // The second round shows that switching the view off and on doesn't turn the place round
    // again: 1 is the right end.
    for (int coming = 0; coming < 2; ++coming) {
        frame();
        EXPECT_NEAR(scroll.normalisedPosition().x, 1, 0.001) << coming;
        view.object().setActive(false);
        view.object().setActive(true);
    }
    setReadsFromRight(false);
}

TEST_F(ScrollTest, GivesEachDragToWhatMovesThatWay)
{
    Image& strip = element<Image>(content.object(), {0, 1200, 400, 200});
    Rectangle& row = createElement("row", strip.object());
    row.setAnchors({0, 0}, {0, 1});
    row.setPivot({0, 0.5f});
    row.setSize({1000, 0});
    row.setPosition(Vec2(0));
    ScrollView& sideways = strip.object().add<ScrollView>();
    sideways.setAxes(true, false);
    sideways.setContent(&row);
    frame();
    // The content begins at 600 - 1600 = -1000 in the view, so the strip covers 200 to 400 there
    // and the finger at 300 units is on it.
    const Vec2 start(100, 150); // of the window, on the strip
    const auto drag = [&](Vec2 way) {
        feed(Down, start);
        feed(Move, start + way);
        frames(60);
        feed(Up, start + way);
        return Vec2(row.position().x, content.position().y);
    };
    // The larger part of the way picks one view, which takes its own axis alone: the other 10
    // pixels are lost.
    EXPECT_EQ(drag({-50, 10}), Vec2(-100, 0)) << "the strip";
    EXPECT_EQ(drag({10, 50}), Vec2(-100, 100)) << "the list around it";
}

TEST_F(ScrollTest, CutsOffWhatLiesOutside)
{
    Image& low = element<Image>(content.object(), {0, 900, 100, 100}); // just below the view
    frame();
    EXPECT_FALSE(scroll.isVisible(low.rectangle()));
    EXPECT_EQ(Canvases::current().topmost({25, 1}).element, &view);
    // Moves the content up by a tenth of 1000, which brings the element from -100 into the view;
    // no frame() is needed to hit it.
    scroll.setNormalisedPosition(Axis::Vertical, 0.9f);
    EXPECT_TRUE(scroll.isVisible(low.rectangle()));
    EXPECT_EQ(Canvases::current().topmost({25, 1}).element, &low);
}

TEST_F(ScrollTest, BarsShowThePlaceAndMoveTheContent)
{
    Image& track = element<Image>(canvas.object(), {400, 0, 50, 600});
    Rectangle& handle = createElement("handle", track.object());
    handle.stretch();
    track.object().add<ScrollBar>().setParts(scroll, handle);
    frame();
    EXPECT_EQ(handle.areaInParent(), (Rect{0, 375, 50, 225})); // 600 of 1600 are seen
    feed(Down, {210, 250});
    // The handle is 600 x 600 / 1600 = 225 long, so its way is 375 and half of it 187.5 units,
    // which the finger covers in half as many pixels.
    feed(Move, {210, 250 - 187.5f / 2}); // half of its way
    EXPECT_NEAR(scroll.normalisedPosition().y, 0.5f, 0.001f);
    feed(Up, {210, 250 - 187.5f / 2});
    EXPECT_NEAR(handle.areaInParent().y, 187.5f, 1);
    content.setSize(Axis::Vertical, 600);
    frame();
    EXPECT_FALSE(handle.object().isActive()) << "all of it is seen";
}

struct Context {
    std::string seen;
};
// Entries 100 and 101 are followed by a wider step than the others; LetsNoFlickPassAPage flicks
// around them.
class NumberList final : public RecyclingListOf<int, Context> {
    DESCRIBED(NumberList, RecyclingListOf<int, Context>)
    float stepAfter(int entry) const override { return entry == 100 || entry == 101 ? 4 : 1; }
};
class NumberCell final : public RecyclingCellOf<int, Context> {
    DESCRIBED(NumberCell, RecyclingCellOf<int, Context>)
public:
    float m_place = 0;

private:
    void show(const int& entry) override { context().seen += std::to_string(entry) + " "; }
    void moveTo(float place) override { m_place = place; }
};

struct RecyclingTest : UiTest {
    static inline std::string s_Told;
    NumberList& list = element<Image>(canvas.object(), {0, 0, 400, 1000}).object().add<NumberList>();

    void OnMoved(float position) { s_Told += "at" + std::to_string(position).substr(0, 4) + " "; }
    void OnSelected(int index) { s_Told += "selected" + std::to_string(index) + " "; }
    void OnStarted() { s_Told += "start "; }
    void OnRested() { s_Told += "rest "; }
    // Reading empties the string, so the next check starts from nothing; seen() does the same.
    std::string told() { return std::exchange(s_Told, ""); }
    std::string seen() { return std::exchange(list.context().seen, ""); }

    RecyclingTest()
    {
        // Empties what the test before left in the static string. The handlers come last, so
        // nothing of the setup is told.
        told();
        Object& cell = createElement("cell", list.object()).object();
        cell.add<NumberCell>();
        list.setCell(*cell.get<NumberCell>());
        std::vector<int> numbers(400);
        for (int i = 0; i < 400; ++i)
            numbers[static_cast<size_t>(i)] = i * 10;
        list.setEntries(std::move(numbers));
        list.moved.add({this, &RecyclingTest::OnMoved});
        list.selectedChanged.add({this, &RecyclingTest::OnSelected});
        list.started.add({this, &RecyclingTest::OnStarted});
        list.rested.add({this, &RecyclingTest::OnRested});
    }
};

TEST_F(RecyclingTest, GivesCellsOnlyNewEntries)
{
    // Entries are 0.2 of the list apart, the one at the position at 0.5; a fourth would be at 1.1.
    EXPECT_EQ(seen(), "0 10 20 "); // places 0.5, 0.7, 0.9
    EXPECT_EQ(list.object().childCount(), 1 + 6);
    // Entry 3 now is at 0.5 + 2.5 x 0.2 = 1.0, just at the edge; at 0.75 entry 4 is still beyond
    // it, at 1.15.
    list.setPosition(0.5f);
    EXPECT_EQ(seen(), "30 ");
    list.setPosition(0.75f);
    EXPECT_EQ(seen(), "");
    list.setPosition(200);
    EXPECT_EQ(seen(), "1980 1990 2000 2010 2020 ");
    // Six cells serve in turn: entry 200 is in cell 200 % 6 = 2, counted after the template, which
    // is the first child.
    EXPECT_NEAR(list.object().child(1 + 200 % 6)->get<NumberCell>()->m_place, 0.5f, 0.0001f);
    list.refresh();
    EXPECT_EQ(seen(), "1980 1990 2000 2010 2020 ");
}

TEST_F(RecyclingTest, TellsItsMovements)
{
    list.jump(1000);
    EXPECT_EQ(told(), "selected399 at399. ");
    // The new selection is told at the start, the arrival only after two frames.
    list.scrollTo(398, 0.04f);
    EXPECT_EQ(told(), "start selected398 ");
    Time::current().setScale(0); // it moves in real time
    frame();
    frame();
    EXPECT_EQ(told(), "at398. at398. rest ");
    list.scrollTo(398, 0.04f);
    EXPECT_EQ(told(), "selected398 at398. ") << "it is there: buttons needn't wait";

    feed(Down, {100, 100});
    feed(Move, {100, 150}); // 100 of 1000 canvas units, half an entry
    EXPECT_NEAR(list.position(), 398.5f, 0.001f);
    // 398 + 140 / 200 = 398.7: the finger's release selects the nearest entry, 399.
    feed(Move, {100, 170});
    for (int i = 0; i < 60; ++i)
        frame();
    told();
    feed(Up, {100, 170});
    EXPECT_EQ(told(), "selected399 ");
    for (int i = 0; i < 60; ++i)
        frame();
    EXPECT_EQ(list.position(), 399);
    EXPECT_TRUE(told().ends_with("rest "));
}

TEST_F(RecyclingTest, MovesOnUnderAFingerWhileAnotherOneRestsThere)
{
    feed(Down, {100, 100}, 1);
    feed(Move, {100, 150}, 1);
    feed(Down, {100, 400}, 2);
    // 100 pixels in all are 200 units, one entry; the resting finger at 400 neither stops nor
    // shifts this.
    feed(Move, {100, 200}, 1);
    EXPECT_NEAR(list.position(), 1, 0.001f);
}

TEST_F(RecyclingTest, IsLedOnUnderATap)
{
    list.scrollTo(1, 1);
    frame();
    tap({100, 100});
    for (int i = 0; i < 60; ++i)
        frame();
    EXPECT_EQ(list.position(), 1);
}

TEST_F(RecyclingTest, TurnsWithTheWheelToWhatLiesThere)
{
    const auto turnDown = [&](int notches = 1) {
        for (int i = 0; i < notches + 60; ++i) {
            if (i < notches)
                Input::current().feed({Scroll, 0, {100, 100}, {0, -1}, 0});
            frame();
        }
        return list.position();
    };
    list.jump(7);
    EXPECT_EQ(turnDown(3), 10) << "each notch counts, however fast";
    EXPECT_EQ(turnDown(), 11);
    fromJson(Json::parse(R"({"reversed": true})"), list); // later entries lie above
    EXPECT_EQ(turnDown(), 10);
}

TEST_F(RecyclingTest, LetsNoFlickPassAPage)
{
    struct Case {
        const char* Why;
        float From, Way; // pixels, of which an interval takes 100
        int To;
    };
    const Case cases[] = {
        {"a flick over half an entry goes on to the next page", 100, 50, 101},
        {"a stronger one no further", 100, 300, 101},
        {"back", 102, -300, 101},
        {"from afar it ends at the page", 98, 300, 101},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        list.jump(cut<int>(c.From));
        feed(Down, {100, 400});
        for (int i = 1; i <= 6; ++i) {
            // Six even steps with a frame after each leave the list a speed at the release, unlike
            // a finger that rests.
            feed(Move, {100, 400 + c.Way * static_cast<float>(i) / 6});
            frame();
        }
        feed(Up, {100, 400 + c.Way});
        for (int i = 0; i < 120; ++i)
            frame();
        EXPECT_EQ(list.position(), static_cast<float>(c.To));
    }
}

TEST_F(UiTest, SlidersAndTogglesTellOnlyNewValues)
{
    static std::string s_Told;
    s_Told.clear();
    Slider& slider = element<Image>(canvas.object(), {0, 0, 400, 100}).object().add<Slider>();
    slider.changed.add(+[](float value) { s_Told += std::to_string(int(value)) + " "; });
    slider.setRange(0, 4);
    slider.setWhole(true);
    // 50 pixels a value: 1.04 and 1.4 both give 1, so the second is no news. 300 pixels would be 6
    // and is kept at 4; setSilently() changes the value without a word.
    feed(Down, {52, 20}); // 1.04
    feed(Move, {70, 20}); // 1.4
    feed(Move, {150, 20});
    feed(Move, {300, 200}); // beyond the end
    feed(Up, {300, 200});
    slider.setSilently(2);
    EXPECT_EQ(s_Told, "1 3 4 ");
    EXPECT_EQ(slider.value(), 2);

    s_Told.clear();
    Toggle& toggle = element<Image>(canvas.object(), {0, 200, 100, 100}).object().add<Toggle>();
    toggle.changed.add(+[](bool on) { s_Told += on ? "on " : "off "; });
    tap({10, 110});
    // Turns it off unheard; setOn(false) then changes nothing and tells nothing, so both taps are
    // heard as on.
    toggle.setSilently(false);
    toggle.setOn(false);
    tap({10, 110});
    toggle.setInteractable(false);
    tap({10, 110});
    EXPECT_EQ(s_Told, "on on ");
}

TEST_F(UiTest, OneToggleOfAGroupIsOn)
{
    static std::string s_Told;
    s_Told.clear();
    Toggle& easy = element<Image>(canvas.object(), {0, 0, 100, 100}).object().add<Toggle>();
    Toggle& hard = element<Image>(canvas.object(), {200, 0, 100, 100}).object().add<Toggle>();
    Toggle& stranger = element<Image>(canvas.object(), {400, 0, 100, 100}).object().add<Toggle>();
    for (Toggle* toggle : {&easy, &hard})
        toggle->setGroup(&canvas.object());
    stranger.setOn(true);
    easy.setSilently(true);
    easy.changed.add(+[](bool on) { s_Told += on ? "easy " : "not easy "; });
    hard.changed.add(+[](bool on) { s_Told += on ? "hard " : "not hard "; });

    tap({10, 10});
    EXPECT_TRUE(easy.isOn()) << "only another one switches it off";
    tap({110, 10});
    EXPECT_FALSE(easy.isOn());
    EXPECT_TRUE(hard.isOn() && stranger.isOn());
    // Silence holds for the whole group: hard is switched off as well, and its handler hears
    // nothing.
    easy.setSilently(true);
    EXPECT_FALSE(hard.isOn());
    EXPECT_EQ(s_Told, "not easy hard ");
}

} // namespace
