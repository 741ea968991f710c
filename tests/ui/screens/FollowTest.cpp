/*
 * Checks that a widget hears its sources from the show of its screen until the hide, and not
 * outside that time. The test opens and covers the widget's screen through a holder, fires both
 * sources and reads how often the widget has looked.
 */
#include "core/Messages.h"
#include "ui/ScreenFixture.h"

namespace Corvane {
namespace {

const MessageChannel<const std::string&, int> News("NEWS", 1);

/// Counts how often it has looked.
class FollowingWidget final : public ScreenWidget {
    DESCRIBED(FollowingWidget, ScreenWidget)
public:
    static eng::Notice<int> Changed;
    static int Looks;

private:
    void OnShow(bool) override
    {
        // Look takes no arguments, though both sources send some. Following is started anew at
        // each show, so the hide has to end it.
        Follow(Changed, {this, &FollowingWidget::Look});
        Follow(News, {this, &FollowingWidget::Look});
    }
    void Look() { ++Looks; }
};

eng::Notice<int> FollowingWidget::Changed;
int FollowingWidget::Looks = 0;

TEST_F(ScreenFixture, WidgetsFollowTheirSourcesFromShowToHide)
{
    TestScreenHolder& holder = eng::create("screens").add<TestScreenHolder>();
    holder.Start(context);
    const OpenScreen a{ScreenId("A"), NewVisit(), {}}, b{ScreenId("B"), NewVisit(), {}};
    const auto open = [&](const std::vector<OpenScreen>& screens) {
        Run(holder.Prepare(screens));
        Run(holder.Open(screens));
    };
    // Fires each source once: 2 means that the widget follows both, 0 that it follows neither.
    const auto looksAfterNews = [] {
        FollowingWidget::Looks = 0;
        FollowingWidget::Changed.tell(7);
        Messages::Publish(News, "a storm", 2);
        return FollowingWidget::Looks;
    };
    open({a});
    auto& screen = dynamic_cast<TestScreen&>(*holder.GetTopOnStack());
    eng::create("widget", &screen.object()).add<FollowingWidget>();
    // The screen is already shown at this point, so the late widget gets no OnShow until the
    // screen comes back.
    Run(screen.Provider().RegisterAll(screen.object()));
    EXPECT_EQ(looksAfterNews(), 0) << "it came after the show";

    FollowingWidget::Looks = 0;
    open({a, b});
    open({a});
    EXPECT_EQ(FollowingWidget::Looks, 1) << "once at the start, however many sources there are";
    EXPECT_EQ(looksAfterNews(), 2);

    open({a, b});
    EXPECT_EQ(looksAfterNews(), 0) << "it is hidden";
    holder.TearDown();
}

} // namespace
} // namespace Corvane
