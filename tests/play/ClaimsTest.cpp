#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "castle/campaign/StoryActs.h"
#include "castle/wall/CastleSkinService.h"
#include "castle/wall/WallData.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/tasks/Wait.h"
#include "events/arena/ArenaService.h"
#include "events/arena/ArenaUserData.h"
#include "inbox/messages/MessageCenterService.h"
#include "inventory/IInventoryController.h"
#include "offers/passes/BattlePassService.h"
#include "offers/passes/DailyRewardPassService.h"
#include "offers/spending/SpendingRewardsService.h"
#include "offers/vip/VipSystemService.h"
#include "play/Player.h"
#include "quests/UserLevelService.h"
#include "quests/awards/AwardService.h"
#include "quests/system/QuestSystemService.h"
#include "quests/system/QuestUserData.h"

namespace Corvane {
namespace {

/// Somebody who has earned something in every corner of the game.
struct Winner : Player {
    const BattlePassVendorSettingId Season = Named<BattlePassVendorSettingId>("BattlePass/Vendors/Seasons");
    const QuestSystemVendorSettingId Today = Named<QuestSystemVendorSettingId>("Quests/Vendors/Today");

    Winner()
    {
        HasWon(12);
        Wait(3); // whatever opens with that
    }
    template <class T> T& Saved() const { return Context().template UserData<T>(); }

    /// As the disk has it.
    static std::string SavedModule(const char* slot)
    {
        return eng::Json::parse(eng::dataFiles().readText("UserDataV2.json"))[slot]["D"].asText();
    }

    RewardInfo Give(const char* item, int count = 1) const
    {
        return Service<IInventoryController>().ClaimReward({{Named<ItemSettingsID>(item), count}});
    }
    RewardInfo ClaimQuest() const
    {
        for (Quest& quest : Saved<QuestUserData>().Quests())
            if (quest.Count([](const GoalSettings&, int) { return 1'000'000; }))
                if (const auto reward
                    = Service<QuestSystemService>().GetVendor(Today).ClaimReward(quest.SettingsId()))
                    return *reward;
        return {};
    }
};

/// Right before the frame's save: no other change of the same module can bring the claim's mark to the disk.
eng::Task<> ClaimLate(std::function<RewardInfo()> claim)
{
    co_await eng::next(eng::FramePoint::Late, {});
    EXPECT_FALSE(claim().Rewards.empty());
}

TEST(Claims, AreInTheSaveThatBringsTheReward)
{
    Winner player;
    const StageSettingId stage = player.Service<CastleService>().GetMainCastleId()->Stages.front();
    const auto welcome = Named<MessageSettingId>("MessageCenter/Letters/Welcome");
    struct Case {
        const char* What;
        const char* Slot; // that remembers it
        std::function<RewardInfo()> Claim;
        std::function<void()> Earn = [] { };
    };
    const Case cases[] = {
        {"a quest", "Quest", [&] { return player.ClaimQuest(); }},
        {"a level of the pass", "BattlePass",
            [&] {
                player.Saved<BattlePassUserData>().GetVendor(player.Season)->Progress.Level = 4;
                return player.Service<BattlePassService>().ClaimReward(
                    player.Season, player.Season->m_BattlePasses.front(), 1);
            }},
        {"all levels of the pass", "BattlePass",
            [&] { return player.Service<BattlePassService>().ClaimAllRewards(player.Season); }},
        {"a day of the calendar", "DRP",
            [&] { return player.Service<DailyRewardPassService>().TakeTier(0); }},
        {"the castle's income", "WallData",
            [&] {
                player.Saved<WallData>().m_Stores.Coins = 50;
                return player.Service<CastleSkinService>().Income().ClaimResources();
            }},
        {"a stage's chest", "StageData",
            [&] {
                return player.Service<StageRewards>().TakeStageReward(stage, StageClearRewardType::First);
            }},
        {"an act", "StageData",
            [&] {
                const StoryActSettingId act
                    = player.Service<StoryActs>().GetActs(StageDifficulty::Common).front();
                return player.Service<StageRewards>().TakeActReward(act).value_or(RewardInfo());
            }},
        {"the day's medals", "Quest",
            [&] {
                player.Give("Items/Currencies/Day Medals", 1000);
                player.Advance();
                return player.Service<QuestSystemService>()
                    .GetVendor(player.Today)
                    .ClaimBigReward(0)
                    .value_or(RewardInfo());
            }},
        {"an award", "Achievs",
            [&] {
                const auto victories = Named<AwardSettingId>("Awards/Achievements/Victories");
                player.Saved<AchievementUserData>().Find(victories)->SetCount(1000, victories->Ladder());
                return player.Service<AchievementService>().ClaimReward(victories).value_or(RewardInfo());
            }},
        {"a letter", "newsData",
            [&] {
                return player.Service<MessageCenterService>().ClaimReward(welcome).value_or(RewardInfo());
            },
            [&] { player.Service<MessageCenterService>().Activate(welcome); }},
        {"thanks for a purchase", "UniqueOfferUserData",
            [&] {
                return player.Service<SpendingRewardsService>().ClaimReward(
                    Named<UniqueOffersTypeSettingId>("SpendingRewards/Thanks"), 0);
            },
            [&] {
                auto& offers = player.Saved<UniqueOfferUserData>();
                for (PurchaseRewardData& offer : offers.m_SavedPurchaseRewardData)
                    offer.m_Purchase.WasMade = 1;
                offers.Save();
            }},
        {"a day of a privilege", "VipPassInv",
            [&] {
                return player.Service<VipSystemService>().ClaimReward(
                    Named<VipPassSettingId>("Items/VIPSystem/Passes/Treasurer"));
            },
            [&] { player.Give("Items/VIPSystem/Passes/Treasurer"); }},
        {"battles of a day in the arena", "Arena",
            [&] {
                player.Saved<ArenaUserData>().DailyPlayedCount = 100;
                return player.Service<ArenaService>().ClaimBigReward(0).value_or(RewardInfo());
            }},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.What);
        c.Earn();
        player.Wait(1);
        const std::string before = player.SavedModule(c.Slot);
        const eng::Task<> claimed = ClaimLate(c.Claim);
        player.Advance();
        EXPECT_FALSE(claimed.pending());
        EXPECT_NE(player.SavedModule(c.Slot), before) << "a crash would give it once more";
    }
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
