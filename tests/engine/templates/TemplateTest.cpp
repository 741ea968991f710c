/*
 * Writes templates as XML, loads them as assets and checks the objects copied from them: fields,
 * references, changes made through use, bound events, messages and lifetimes. Board offers a field
 * of each kind to be filled, and Pressed records which of its methods an event has called. An
 * asset is the shared pattern; the tests copy it and look at the copy, whose references must lead
 * to its own objects. TemplateTest adds the folder and the ending to each name.
 */
#include "engine/AssetFixture.h"
#include "engine/render/Camera.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Slider.h"

namespace eng {
namespace {

/// A template's fields of every kind.
struct Note {
    DESCRIBED(Note)
    FIELD(std::string, text);
    FIELD(Handle<Object>, about);
};

// Has one field for each way a value is written: a reference by id, lists with and without fields
// of their own, an asset and a colour.
class Board final : public Component {
    DESCRIBED(Board, Component)
public:
    FIELD(Handle<Slider>, m_slider);
    FIELD(std::vector<Note>, m_notes);
    FIELD(std::vector<int>, m_numbers);
    FIELD(AssetRef<Object>, m_card);
    FIELD(Colour, m_colour);
};

// Its methods take a number, a text or nothing, the three forms of call the bindings below use.
// What was heard is kept in order, each entry followed by a space.
class Pressed final : public Component {
    DESCRIBED(Pressed, Component)
public:
    void press(int number) { say(std::to_string(number)); }
    BINDABLE(press)
    void say(const std::string& text) { heard += text + " "; }
    BINDABLE(say)
    void end() { say("end"); }
    BINDABLE(end)
    std::string heard;
};

struct TemplateTest : AssetFixture {
    // Hides the fixture's write of the same name, which is why the call inside names its class;
    // without that it would call itself.
    void write(const std::string& name, const std::string& text) const
    {
        AssetFixture::write("templates/" + name + ".xml", text);
    }
    Asset<Object> get(const std::string& name) { return AssetFixture::get<Object>("templates/" + name); }
};

TEST_F(TemplateTest, MakesObjectsWithTheirFieldsAndReferences)
{
    write("Card", "<object name='Card'/>");
    // The slider is referred to before the object with its id appears, so references can't be
    // resolved while reading from top to bottom.
    write("Board", R"(
<object layer="3" position="1 2 3" angles="0 90 0">
  <Board m_slider="#volume" m_card="templates/Card" m_colour="#FF0000FF">
    <m_notes>
      <note text="first" about="#volume"/>
      <note text="second"/>
    </m_notes>
    <m_numbers><n value="4"/><n value="5"/></m_numbers>
  </Board>
  <object id="volume" anchors="0 0 1 1"><Slider highest="5" value="2"/></object>
</object>)");
    const Asset<Object> asset = get("Board");
    ASSERT_EQ(asset.state(), AssetState::Loaded) << log->text();
    Object& made = copy(*asset);
    const Board& board = *made.get<Board>();
    // The root has no name of its own and takes that of the template.
    EXPECT_EQ(made.name(), "Board");
    EXPECT_EQ(made.layer(), 3);
    EXPECT_EQ(made.position(), Vec3(1, 2, 3));
    ASSERT_TRUE(board.m_slider);
    // The template has a slider as well; comparing with the copy's child tells the two apart.
    EXPECT_EQ(&board.m_slider->object(), made.child(0)) << "references point into the copy";
    EXPECT_EQ(board.m_slider->value(), 2);
    ASSERT_EQ(board.m_notes.size(), 2u);
    EXPECT_EQ(board.m_notes[0].about, made.child(0));
    // The second note leaves the field out, and it stays empty.
    EXPECT_FALSE(board.m_notes[1].about);
    EXPECT_EQ(board.m_numbers, (std::vector{4, 5}));
    EXPECT_EQ(board.m_colour, Colour(1, 0, 0, 1));
    ASSERT_TRUE(board.m_card) << "what a component shows comes with its template";
    EXPECT_EQ(board.m_card->name(), "Card");
}

TEST_F(TemplateTest, UsesOtherTemplatesWithChanges)
{
    // The innermost of three layers: Panel uses Row twice, and Screen uses Panel. It gives the
    // slider its place, size and highest value, but no value.
    write("Row", R"(
<object><object id="slider" position="7 8" size="200 20"><Slider highest="5"/></object></object>)");
    // Changes are matched by id: the slider named here is Row's own. The object called Extra has
    // no id and is therefore added beside it.
    write("Panel", R"(
<object size="800 600">
  <use template="templates/Row" id="music"><object id="slider"><Slider value="3"/></object></use>
  <use template="templates/Row" id="sound"><object name="Extra"/></use>
</object>)");
    // Both rows contain an id "slider", so the way to one leads through the id of its use:
    // sound/slider. The value passes from 3 in Panel to 4 here.
    write("Screen", R"(
<use template="templates/Panel" name="Options">
  <Board m_slider="#sound/slider"/>
  <object id="music"><object id="slider" size="100 20"><Slider value="4"/></object></object>
</use>)");
    const Asset<Object> asset = get("Screen");
    ASSERT_EQ(asset.state(), AssetState::Loaded) << log->text();
    Object& made = copy(*asset);
    EXPECT_EQ(made.name(), "Options");
    EXPECT_EQ(made.child(1)->childCount(), 2) << "what the other one hasn't is added";
    EXPECT_EQ(&made.get<Board>()->m_slider->object(), made.child(1)->child(0));
    EXPECT_EQ(made.child(0)->child(0)->get<Slider>()->value(), 4) << "the outermost change counts";
    EXPECT_EQ(Rectangle::of(*made.child(0)->child(0))->position(), Vec2(7, 8)) << "only the size is changed";
    write("Bare", "<use template='templates/Screen'><Board m_slider=''/></use>");
    EXPECT_FALSE(get("Bare")->get<Board>()->m_slider) << "an empty text takes the used template's away";
    // Three templates name a Slider for this object, and each later one changes the component
    // already there.
    EXPECT_EQ(made.child(0)->child(0)->components().size(), 2u) << "a change adds no second component";
}

TEST_F(TemplateTest, BindsEventsToMethods)
{
    // The raw text needs the delimiter xml, because the bindings contain a bracket followed by a
    // quote, which would end a plain one.
    write("Tab", R"xml(
<object id="root" size="9 9">
  <Pressed/>
  <Button clicked="#root.press(1) #root.press(2)"/>
</object>)xml");
    // Both templates call their root "root", and each text means its own. The change to Tab's
    // button is written here, so its #root is the outer object.
    write("Tabs", R"xml(
<object id="root">
  <Pressed/>
  <object size="9 9"><Button clicked="#root.press(3) #root.say(so it is) #root.end"/></object>
  <use template="templates/Tab"><Button clicked="#root.press(4)"/></use>
</object>)xml");
    const Asset<Object> asset = get("Tabs");
    ASSERT_EQ(asset.state(), AssetState::Loaded) << log->text();
    const Object& first = copy(*asset);
    const Object& second = copy(*asset);
    // Tells the event directly, without a pointer or a canvas. Index 0 is the button written in
    // Tabs, 1 the root of the used Tab.
    const auto click = [&](int index) { second.child(index)->get<Button>()->clicked.tell(); };
    click(0);
    EXPECT_EQ(second.get<Pressed>()->heard, "3 so it is end ");
    click(1);
    EXPECT_EQ(second.get<Pressed>()->heard, "3 so it is end 4 ");
    // Tab had bound two calls on its own Pressed; neither is made any more.
    EXPECT_EQ(second.child(1)->get<Pressed>()->heard, "") << "a change replaces what was bound";
    EXPECT_EQ(first.get<Pressed>()->heard, "") << "a copy calls its own objects";
    // The button outlives the object of its bindings; clicking it then must neither fail nor log
    // anything.
    destroy(second.get<Pressed>());
    click(0);
    EXPECT_EQ(log->text(), "");
}

TEST_F(TemplateTest, SaysWhereTheMistakeIs)
{
    // Text is the whole template, Said a piece of the message it must leave in the log. The number
    // in Said is the line within Text, counted from 1.
    struct Case {
        const char *Text, *Said;
    };
    // Two cases are about other files: Lost is never written, and Wrong uses itself. The layer 1.5
    // and the number of twenty digits show that values are refused rather than rounded or cut.
    const Case cases[] = {
        {"<object>\n <Boart/>\n</object>", "Wrong.xml:2: "},
        {"<object>\n\n <Board colour='red'/>\n</object>", "Wrong.xml:3: Board has no field colour"},
        {"<object>\n <Slider value='much'/>\n</object>", "Wrong.xml:2: \"much\" should be numbers"},
        {"<object>\n <Board m_slider='#none'/>\n</object>", "Wrong.xml:2: nothing has the id \"none\""},
        {"<object>\n <Board m_slider='#a'/>\n <object id='a'/>\n</object>", "Wrong.xml:2: #a has no Slider"},
        {"<object>\n <Board m_card='templates/Lost'/>\n</object>", "missing asset: templates/Lost"},
        {"<object>\n <use template='templates/Wrong'/>\n</object>", "which needs it"},
        {"<object>\n <Button clicked='#a.go'/>\n</object>", "Wrong.xml:2: nothing has the id \"a\""},
        {"<object id='a'>\n <Button clicked='#a.go'/></object>", "Wrong.xml:2: nothing on #a has a bindable"},
        {"<object id='a'><Pressed/>\n <Button clicked='#a.press'/></object>", ":2: press needs an argument"},
        {"<object id='a'><Pressed/>\n <Button clicked='#a.press(x)'/></object>",
            ":2: \"x\" should be a whole"},
        {"<object layer='1.5'/>", ":1: unknown layer \"1.5\""},
        {"<object><Board>\n<m_numbers><n value='99999999999999999999'/></m_numbers></Board></object>",
            ":2: \"99999999999999999999\" should be a whole number"},
        {"<object id='a'><Pressed/>\n <Button clicked='a.end'/></object>", ":2: \"a.end\" should be like"},
        {"<object><Board>\n<m_notes/>\n<m_notes/></Board></object>", ":3: m_notes is there twice"},
        {"<use template='templates/Card'>\n<object id='a'/>\n<object id='a'/></use>", ":3: \"a\" is changed"},
        {"<use template='templates/Card'>\n<object id='x'/></use>", ":2: the used template has no \"x\""},
        {"<object size='5'/>", "Wrong.xml:1: size should be 2 numbers"},
        {"<object>\n <object>\n</object>", "Wrong.xml:2: <object> isn't closed"},
    };
    // Used by the last cases about changes, and so written before the loop. Its single id is "a".
    write("Card", "<object><object id='a'/></object>");
    for (const Case& c : cases) {
        // A new log for each case, so that a message from an earlier one can't satisfy this one.
        log.emplace();
        write("Wrong", c.Text);
        // The asset is a temporary and gone after this statement, so nobody holds the failed
        // template when the next round writes another text under its name.
        EXPECT_EQ(get("Wrong").state(), AssetState::Failed) << c.Text;
        EXPECT_TRUE(log->tell(c.Said)) << c.Text << "\n" << log->text();
    }
}

TEST_F(TemplateTest, AnAssetLivesAsLongAsSomebodyUsesOrShowsIt)
{
    write("Card", "<object/>");
    write("Board", "<object><Board m_card='templates/Card'/></object>");
    Asset<Object> first = get("Board");
    Object* const shared = first.get();
    EXPECT_EQ(load<Object>("templates/Board").get(), shared) << "a second load joins, at once";
    // Must come before the release: from here on the copy's m_card holds Card, whatever happens to
    // Board.
    Object& made = copy(*first);
    first.release();
    EXPECT_EQ(first.state(), AssetState::Empty);
    const AssetRef<Object> card = made.get<Board>()->m_card;
    // The same address means that Card was joined and not read a second time.
    EXPECT_EQ(load<Object>("templates/Card").get(), card.get()) << "the copy still shows it";

    // Card is loaded and in order as an object; asking for it as a Slider fails all the same.
    const Asset<Slider> wrong = load<Slider>("templates/Card");
    EXPECT_EQ(wrong.state(), AssetState::Failed) << "its root has no slider";
}

} // namespace
} // namespace eng
