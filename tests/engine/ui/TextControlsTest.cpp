#include "UiTest.h"
#include "engine/text/TestFonts.h"
#include "engine/ui/DropDown.h"
#include "engine/ui/TextField.h"

namespace {

using namespace eng;

struct TextControlsTest : UiTest {
    static inline std::string s_Told;
    void OnText(const std::string& text) { s_Told += text + " "; }
    void OnChosen(int index) { s_Told += std::to_string(index) + " "; }
    std::string told() { return std::exchange(s_Told, ""); }

    Label& label(Object& parent, std::string_view text = "")
    {
        Label& label = element<Label>(parent, {0, 0, 300, 100});
        label.setFont(titleFont());
        label.setText(text);
        return label;
    }
};

TEST_F(TextControlsTest, LabelsAskForTheRoomOfTheirText)
{
    Label& label = this->label(canvas.object(), "two words");
    label.object().add<FitContent>();
    frame();
    const Vec2 whole = label.rectangle().size();
    EXPECT_NEAR(whole.x, label.preferredSize().x, 1);
    EXPECT_NEAR(label.preferredSize("two words two words").x / whole.x, 2, 0.1);
    label.object().get<FitContent>()->setKinds(FitKind::Own, FitKind::Preferred);
    label.rectangle().setSize(Axis::Horizontal, whole.x * 0.7f);
    frame();
    EXPECT_GT(label.rectangle().size().y, 1.8f * whole.y); // two lines
}

TEST_F(TextControlsTest, PagesShowTheLinesThatFit)
{
    Label& label = this->label(canvas.object(), "north\nsecond\nthird");
    label.setSize(40); // 48 a line, two in 100
    EXPECT_EQ(label.pageCount(), 2);
    label.setPage(1);
    const std::vector<LabelCharacter> characters = label.characters();
    EXPECT_FALSE(characters[0].isVisible);
    const LabelCharacter& third = characters[13];
    EXPECT_TRUE(third.isVisible);
    EXPECT_EQ(third.line, 2);
    label.setPage(0);
    EXPECT_NEAR(label.characters()[0].ascender, third.ascender, 0.01);

    frame();
    const auto ink = [&] { // how much of the text is drawn at all
        size_t count = 0;
        for (const PaintVertex& vertex : canvas.picture().vertices)
            count += vertex.colour >> 24 != 0;
        return count;
    };
    EXPECT_EQ(ink(), 4 * 11);
    label.setVisibleCharacters(3);
    frame();
    EXPECT_EQ(ink(), 4 * 3);
}

TEST_F(TextControlsTest, TextFieldsTakeWhatIsTyped)
{
    TextField& field = element<Image>(canvas.object(), {0, 0, 400, 100}).object().add<TextField>();
    field.setLimit(6);
    field.submittedText.add({this, &TextControlsTest::OnText});
    const auto press = [&](Key key) {
        Input::current().feedKey(key, true);
        frame();
        Input::current().feedKey(key, false);
    };
    const auto type = [&](std::string_view text) {
        Input::current().feedText(text);
        frame();
    };
    type("before focus");
    tap({50, 20});
    type("aöc");
    press(Key::Left);
    press(Key::Backspace); // both bytes of the ö
    type("b\n");
    press(Key::End);
    type("😀de"); // two UTF-16 units: one more fits
    EXPECT_EQ(field.value(), "abc😀d");
    press(Key::Enter);
    EXPECT_EQ(told(), "abc😀d ");
    type("x");
    EXPECT_EQ(field.value(), "abc😀d");

    field.focusLost.add({this, &TextControlsTest::OnText});
    tap({50, 20});
    tap({500, 500});
    EXPECT_FALSE(field.hasFocus());
    EXPECT_EQ(told(), "abc😀d ");
}

TEST_F(TextControlsTest, DropDownsOpenAListAndCloseIt)
{
    DropDown& choice = element<Image>(canvas.object(), {0, 0, 300, 100}).object().add<DropDown>();
    Rectangle& list = element<Image>(choice.object(), {0, 100, 300, 400}).rectangle();
    DropDownItem& item = element<Image>(list.object(), {0, 0, 300, 100}).object().add<DropDownItem>();
    choice.setParts(list, item);
    choice.changed.add({this, &TextControlsTest::OnChosen});
    std::vector<DropDownOption> options(3);
    options[2].text = "last";
    choice.setOptions(options);
    frame();
    EXPECT_FALSE(list.object().isActive());

    tap({50, 25});
    ASSERT_TRUE(choice.isOpen());
    ASSERT_EQ(list.object().childCount(), 4); // the pattern, then the options
    Rectangle::of(*list.object().child(1))->setPosition({0, 300});
    Rectangle::of(*list.object().child(2))->setPosition({0, 200});
    tap({50, 75}); // the last copy lies where the pattern does
    EXPECT_EQ(told(), "2 ");
    EXPECT_FALSE(choice.isOpen());

    tap({50, 25});
    tap({400, 800});
    EXPECT_FALSE(choice.isOpen());
    choice.setSilently(1);
    EXPECT_EQ(told(), "");
}

} // namespace
