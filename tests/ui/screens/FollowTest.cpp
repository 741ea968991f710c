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
    const auto show = [&](const char* name) {
        Run(holder.InitializeScreen(ScreenId(name)));
        Run(holder.ShowAsync(ScreenId(name), ScreenHolder::At::Top));
    };
    const auto looksAfterNews = [] {
        FollowingWidget::Looks = 0;
        FollowingWidget::Changed.tell(7);
        Messages::Publish(News, "a storm", 2);
        return FollowingWidget::Looks;
    };
    show("A");
    auto& screen = dynamic_cast<TestScreen&>(*holder.GetTopOnStack());
    eng::create("widget", &screen.object()).add<FollowingWidget>();
    Run(screen.Provider().RegisterAll(screen.object()));
    EXPECT_EQ(looksAfterNews(), 0) << "it came after the show";

    FollowingWidget::Looks = 0;
    show("B");
    Run(holder.Close(ScreenId("B"), ScreenHolder::Closing::Normal));
    EXPECT_EQ(FollowingWidget::Looks, 1) << "once at the start, however many sources there are";
    EXPECT_EQ(looksAfterNews(), 2);

    show("B");
    EXPECT_EQ(looksAfterNews(), 0) << "it is hidden";
    holder.TearDown();
}

} // namespace
} // namespace Corvane
