/*
 * Runs the message center in a TestGame and judges it by what the player ends up with: the
 * messages listed, the notification flags and the number of cakes in the inventory. Messages get
 * into the saved data through an event or a direct Activate, then are seen, claimed or left to
 * expire. Days pass through StartAgainAfter, which sets the clock and starts the service again.
 * One test also builds a second user document and reports it as a replaced save, to see that a
 * gift claimed there and here is counted once.
 */
#include "inbox/messages/MessageCenterService.h"

#include "TestGame.h"
#include "framework/commands/ICommandService.h"
#include "inbox/messages/MessageTimes.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemCategory.h"
#include "inventory/ItemSettings.h"
#include "userdata/IUser.h"
#include "userdata/UserDocument.h"

namespace Corvane {
namespace {

// Stackable, so that gifts from several messages add up under one id and Cakes() can read their
// total.
class Cake final : public ItemSettings {
    DESCRIBED(Cake, ItemSettings)
    int Category() const override { return ItemCategory::Currency; }
    bool IsStackable() const override { return true; }
};

class SomeMore final : public CustomRewardSetting {
    DESCRIBED(SomeMore, CustomRewardSetting)
    ItemList GetRewards(const IContext&) const override { return {{What, 2}}; }

public:
    // Has to be set before GetRewards is called; the tests fill it with the same item as the fixed
    // gift.
    ItemSettingsID What;
};

struct MessageCenter : testing::Test {
    TestGame Game;
    MessageCenterGroupSetting& Group
        = Game.Add<MessageCenterGroupSetting>("News", Game.Settings<MessageCenterSettingCollection>());
    const ItemSettingsID Gift{Game.Add<Cake>("Cake")};
    const CommandEventId Evening{eng::Guid::random()};

    MessageSetting& Add(const char* name)
    {
        auto& message = Game.Add<MessageSetting>(name, Group);
        // Both commands wait for the same event, so a single ProcessEvent(Evening) is enough to
        // bring a message.
        message.StartUpCommand.Events = message.AnnouncementCommand.Events = {Evening};
        message.m_Rewards = {{Gift, 3}};
        return message;
    }
    MessageCenterService& Center() { return Game.Service<MessageCenterService>(); }
    // Names in the service's own order, each with a space after it, so one string comparison
    // checks content and order together.
    std::string Arrived()
    {
        std::string names;
        for (const MessageSettingId& message : Center().GetMessages())
            names += message->GetName() + " ";
        return names;
    }
    /// The next start after that time.
    void StartAgainAfter(eng::TimeSpan time)
    {
        auto& clock = Game.Service<ITimeService>();
        // The clock moves before OnStart, which has to see the new time. Calls add up: 29 days and
        // then 1 make 30.
        clock.SetServerTimeUtc(clock.UtcNow() + time);
        Center().OnStart(Game.Context);
    }
    int Cakes() { return Game.Service<IInventoryController>().GetItemsCountByID(Gift); }
};

TEST_F(MessageCenter, GivesEachGiftOnceUntilTheMessageHasGone)
{
    const MessageSettingId welcome(Add("Welcome"));
    Game.Service<ICommandService>().ProcessEvent(Evening);
    EXPECT_EQ(Arrived(), "Welcome ");
    EXPECT_TRUE(Center().HasAnyNotification());
    Center().MarkAsSeen(welcome);
    EXPECT_TRUE(Center().HasAnyNotification()) << "the gift waits";
    EXPECT_TRUE(Center().ClaimReward(welcome));
    EXPECT_FALSE(Center().ClaimReward(welcome));
    EXPECT_EQ(Cakes(), 3);
    EXPECT_FALSE(Center().HasAnyNotification());

    // After 29 days the message is still listed, though seen and claimed; the 30th day removes it.
    StartAgainAfter(eng::TimeSpan::ofDays(29));
    EXPECT_EQ(Arrived(), "Welcome ");
    StartAgainAfter(eng::TimeSpan::ofDays(1));
    EXPECT_EQ(Arrived(), "");
    // The message isn't set to be repeatable, so the same event doesn't bring it back even after
    // it has gone.
    Game.Service<ICommandService>().ProcessEvent(Evening);
    EXPECT_EQ(Arrived(), "") << "it comes once";
}

TEST_F(MessageCenter, AddsUpWhatIsForAllAndWhatDependsOnThePlayer)
{
    MessageSetting& message = Add("Welcome");
    auto& more = Game.Add<SomeMore>("More");
    more.What = Gift;
    message.m_CustomRewardsSettingId = CustomRewardSettingId(more);
    // 3 from the message itself and 2 from SomeMore are the same item, so they must come back as
    // one entry of 5.
    const ItemList rewards = Center().GetRewards(message);
    ASSERT_EQ(rewards.size(), 1u);
    EXPECT_EQ(rewards.front().Count, 5);
}

TEST_F(MessageCenter, SomeComeBackAfterTheyHaveGone)
{
    const MessageSettingId yearly(Add("Yearly"));
    // The id hands out const settings. The cast is allowed because Add made the object as a
    // non-const one.
    const_cast<MessageSetting&>(*yearly.GetSettings()).StartUpCommand.Repeatable = true;
    Center().Activate(yearly);
    Center().ClaimReward(yearly);
    Center().Activate(yearly);
    EXPECT_FALSE(Center().ClaimReward(yearly)) << "it is still there";
    // On day 30 the first round is over, but a new one is still refused. Only a day later does
    // Activate start afresh, and the second claim brings the cakes from 3 to 6.
    StartAgainAfter(eng::TimeSpan::ofDays(30));
    Center().Activate(yearly);
    EXPECT_FALSE(Center().ClaimReward(yearly)) << "a new time zone may have brought its last hours back";
    StartAgainAfter(eng::TimeSpan::ofDays(1));
    Center().Activate(yearly);
    EXPECT_TRUE(Center().IsNew(yearly));
    EXPECT_TRUE(Center().ClaimReward(yearly));
    EXPECT_EQ(Cakes(), 6);
}

TEST_F(MessageCenter, GivesWhatWasTakenInAnotherCastleOnce)
{
    struct Case {
        const char* Why;
        bool ComesAgain, IsMineTaken;
        int TheirDays; // by which theirs comes and goes later
        int Cakes;
        bool StillWaits;
    };
    // For a message that comes again, a shift of 3 days still means the same round, while 365 days
    // mean another one. A claim made only in the other save gives its 3 cakes here, unless it
    // belongs to an older round than the one that waits here.
    const Case cases[] = {
        {"a new install got it later", false, true, 9, 0, false},
        {"only taken there", false, false, -9, 3, false},
        {"last year's, while this year's waits", true, false, -365, 0, true},
        {"this year's, after last year's", true, true, 365, 3, false},
        {"the same one, which live settings have prolonged", true, true, 3, 0, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        // Each case has a message of its own, so records of earlier cases can't decide a later
        // one.
        MessageSetting& message = Add(c.Why);
        message.StartUpCommand.Repeatable = c.ComesAgain;
        const MessageSettingId id(message);
        Center().Activate(id);
        if (c.IsMineTaken)
            Center().ClaimReward(id);
        UserDocument other;
        other.Load(nullptr);
        // Their record starts as a copy of ours, so both have the same message id and differ just
        // in what is changed below.
        MessageData& theirs = other.GetLocator().Require<MessagesData>()->m_MessageData.emplace_back(
            *Game.UserData<MessagesData>().Find(id));
        theirs.Data.IsCollected = 1;
        // Both times move together, which keeps the length of the round.
        for (eng::DateTime* time : {&theirs.m_ActivatedAtUtc, &theirs.m_ExpiresAtUtc})
            *time = *time + eng::TimeSpan::ofDays(c.TheirDays);
        const int before = Cakes();
        for (int start = 0; start < 2; ++start) // each looks at it again
            Game.Service<IReplacedSaves>().SaveReplaced.tell(other);
        // Measured after both rounds of the loop: a gift given at each look would show as 6
        // instead of 3.
        EXPECT_EQ(Cakes() - before, c.Cakes);
        EXPECT_EQ(Center().HasReward(id), c.StillWaits);
    }
}

/// Or the player's other device, whose version has it, would give its gift again.
TEST_F(MessageCenter, AreRememberedThatThisVersionDoesNotKnow)
{
    const MessageSettingId unknown(eng::Guid::random());
    auto& saved = Game.UserData<MessagesData>();
    // Written straight into the saved data, since there are no settings from which it could be
    // activated.
    saved.m_MessageData.emplace_back().m_MessageSettingId = unknown;
    StartAgainAfter(eng::TimeSpan::ofDays(1));
    EXPECT_EQ(Arrived(), "");
    EXPECT_FALSE(Center().HasAnyNotification());
    EXPECT_TRUE(saved.Find(unknown));
}

TEST_F(MessageCenter, ComeInTheirTimeTheNewestFirst)
{
    // Counted from the start of the day, so "Old", which ends at day 0, is already over at any
    // hour.
    const eng::DateTime today = Game.Service<ITimeService>().UtcNow().date();
    const auto publish = [&](const char* name, int from, int to) {
        auto time = std::make_unique<MessagePublicationTimeCondition>();
        time->ReleaseDate = today + eng::TimeSpan::ofDays(from);
        time->EndDate = today + eng::TimeSpan::ofDays(to);
        Add(name).TimeCondition = std::move(time);
    };
    publish("Old", -9, 0);
    publish("Last week", -7, 3);
    publish("Yesterday", -1, 3);
    publish("Tomorrow", 1, 3);
    // The failed condition withholds the gift but not the message: it's listed below, yet
    // HasReward is false.
    Add("Not for all").RewardCondition = std::make_unique<FalseCondition>();
    // Children keep the order in which they were added: 1 is "Last week", 2 is "Yesterday" and 4
    // is "Not for all". All are activated, so only their times keep "Old" and "Tomorrow" out.
    for (size_t i = 0; i < Group.GetChildCount(); ++i)
        Center().Activate(Group[i]);
    EXPECT_EQ(Arrived(), "Not for all Yesterday Last week ");
    EXPECT_FALSE(Center().HasReward(Group[4]));

    Group.AnnounceOnlyLatest = true;
    EXPECT_TRUE(Center().CanAnnounce(Group[2]));
    EXPECT_FALSE(Center().CanAnnounce(Group[1])) << "a newer one is out";
    Center().MarkAsSeen(Group[2]);
    EXPECT_FALSE(Center().CanAnnounce(Group[2]));
}

} // namespace
} // namespace Corvane
