/*
 * Checks when a look in the profile is marked as new: first while it is merely on offer, by its
 * dates, and then again once the player owns it.
 */
#include "TestGame.h"
#include "cards/AvatarItemSettings.h"
#include "engine/data/DescribedJson.h"
#include "framework/Condition.h"
#include "inventory/IInventoryController.h"
#include "quests/profile/IUserProfileService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

TEST(UserProfile, TellsOfLooksThatCameAfterThePlayer)
{
    struct Case {
        const char* Why;
        eng::DateTime Added, Enabled;
        bool IsNew;
    };
    // The dates lie around a start on 1 May. A week later, a look of 2 May is new, one of 30 April
    // is not, and one of 1 June is still to come. If a look was enabled later than it was added,
    // the later date decides.
    const eng::DateTime before(2024, 4, 30), later(2024, 5, 2), nextMonth(2024, 6, 1);
    const Case cases[] = {
        {"it was there on the first of May", before, {}, false},
        {"it has come since then", later, {}, true},
        {"it isn't there yet", nextMonth, {}, false},
        {"it was prepared before, and opened later", before, later, true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        // Each case needs a fresh game, since seeing and claiming the look leave their marks.
        TestGame game;
        const auto hasEarned
            = eng::makeFromJson<Condition>(eng::Json::parse(R"({"$type": "ConditionNewLook"})"));
        auto& look = game.Add<AvatarFrameSetting>("look", game.Settings<AvatarFrameSettingCollection>());
        look.m_DateAdded = c.Added;
        // An empty date stands for a look without a date of enabling, which then keeps its
        // default.
        if (c.Enabled > eng::DateTime())
            look.m_EnabledSince = c.Enabled;
        const ItemSettingsID frame(look);
        auto& profile = game.Service<IUserProfileService>();
        auto& time = game.Service<ITimeService>();
        time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(7));
        EXPECT_EQ(profile.IsNew(ProfilePart::AvatarFrame, frame), c.IsNew);
        EXPECT_FALSE(IsTrue(hasEarned.get(), game.Context)) << "it's only on offer";
        // Seeing the offer clears the mark, but earning the look sets it anew.
        profile.SetSeen(frame);
        EXPECT_FALSE(profile.IsNew(ProfilePart::AvatarFrame, frame));
        game.Service<IInventoryController>().ClaimReward({{frame}});
        EXPECT_TRUE(profile.IsNew(ProfilePart::AvatarFrame, frame)) << "it's the player's now";
        EXPECT_EQ(IsTrue(hasEarned.get(), game.Context), profile.HasNew());
    }
}

} // namespace
} // namespace Corvane
