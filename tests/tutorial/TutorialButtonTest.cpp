/*
 * Lays a tutorial button over a turned element and moves, hides and destroys the list around that
 * element. After each change the button has to follow again, and its answer tells whether there is
 * still something to tap.
 */
#include "tutorial/overlays/TutorialButtonObject.h"

#include "TestGame.h"
#include "engine/ui/Canvas.h"

namespace Corvane {
namespace {

TEST(TutorialButton, LiesOverItsElementWhereverThatMoves)
{
    const eng::Engine engine{{}};
    eng::Object& screen = eng::create("Screen");
    screen.add<eng::Canvas>().setScale(eng::CanvasScale::None, {});
    eng::Object& list = eng::createElement("List", screen).object();
    eng::Rectangle& element = eng::createElement("Element", list);
    element.setPivot({1, 0.5f});
    element.setSize({100, 50});
    element.object().setLocalAngles({0, 0, 90});
    auto& button = eng::createElement("Tap here", screen).object().add<TutorialButtonObject>();
    button.Setup(0, &element);
    const auto middle = [&] { return button.rectangle().areaInParent().centre(); };
    // The mean of two opposite corners is the middle, whatever the pivot and the angle are.
    const auto elementsMiddle = [&] { return eng::Vec2(element.corners()[0] + element.corners()[2]) / 2.f; };

    ASSERT_TRUE(button.Follow());
    // Turned by 90 degrees, the element of 100 x 50 is 50 wide and 100 high. With a margin of 14
    // on each side that makes 78 x 128.
    EXPECT_NEAR(button.rectangle().size().x, 50 + 2 * 14, 0.01f) << "it stands upright now";
    EXPECT_NEAR(button.rectangle().size().y, 100 + 2 * 14, 0.01f);
    const eng::Vec2 distance = middle() - elementsMiddle();
    eng::Rectangle::require(list).setPosition({-30, 70});
    ASSERT_TRUE(button.Follow());
    EXPECT_NEAR(glm::length(middle() - elementsMiddle() - distance), 0, 0.01f);

    list.setActive(false);
    EXPECT_FALSE(button.Follow()) << "nobody can tap what isn't seen";
    list.setActive(true);
    // The element goes with its list, while the button lives on under the screen and must notice
    // it.
    eng::destroy(&list);
    EXPECT_FALSE(button.Follow());
}

} // namespace
} // namespace Corvane
