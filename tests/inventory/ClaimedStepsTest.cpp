/*
 * Checks the record of which reward steps were claimed, in two saved forms: a number used as a bit
 * mask and a list of ones and zeros. Both go through the same claims after being read from JSON,
 * and are compared again once written. A second test claims all earned steps in one go.
 */
#include "engine/data/DescribedJson.h"
#include "offers/passes/BattlePassUserData.h"
#include "offers/spending/UniqueOfferUserData.h"
#include "offers/spending/UniqueOffersTypeSetting.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

/// In each form that saved games have: other devices go on reading them.
TEST(ClaimedSteps, KeepTheFormsOfSavedGames)
{
    // Takes the record and a pointer to its member, so one body serves both forms.
    const auto check = [](auto record, auto claimed, const char* saved, const char* afterClaim) {
        SCOPED_TRACE(saved);
        eng::fromJson(eng::Json::parse(saved), record);
        auto& steps = record.*claimed;
        EXPECT_TRUE(steps.IsClaimed(2));
        EXPECT_FALSE(steps.Claim(2, true)) << "twice";
        EXPECT_FALSE(steps.Claim(3, false)) << "not earned";
        EXPECT_EQ(steps.GetState(3, true), RewardState::ReadyToClaim);
        EXPECT_TRUE(steps.Claim(3, true));
        const eng::Json after = eng::toJson(record);
        const eng::Json expected = eng::Json::parse(afterClaim);
        // Only the expected members are compared; the record may write others besides.
        for (const auto& [name, value] : expected.members())
            EXPECT_EQ(after[name], value);
    };
    // 5 is 1 + 4, so steps 0 and 2 are claimed; step 3 adds 8, which makes 13. The list grows by
    // one entry instead.
    check(
        UniqueOfferData(), &UniqueOfferData::m_Claimed, R"({"m_RewardData": 5})", R"({"m_RewardData": 13})");
    check(BattlePassData(), &BattlePassData::Claimed, R"({"Claimed": [1, 0, 1]})",
        R"({"Claimed": [1, 0, 1, 1]})");
}

/// At the end of a period what was earned is the player's all the same.
TEST(ClaimedSteps, AreClaimedAllAtOnce)
{
    ClaimedSteps<StepPlaces> steps;
    steps.Claim(1, true);
    std::string taken;
    // Step 1 is claimed already and step 3 isn't earned, which leaves 0 and 2. The second call
    // finds only 3 left.
    steps.ClaimAll(
        4, [](size_t step) { return step < 3; }, [&](size_t step) { taken += std::to_string(step); });
    EXPECT_EQ(taken, "02");
    steps.ClaimAll(4, [](size_t) { return true; }, [&](size_t step) { taken += std::to_string(step); });
    EXPECT_EQ(taken, "023");
}

} // namespace
} // namespace Corvane
