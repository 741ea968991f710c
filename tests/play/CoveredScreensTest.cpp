#include "play/Player.h"

#include "abilities/bonus/BonusDetails.h"
#include "abilities/bonus/CardOffer.h"
#include "abilities/loot/ChestService.h"
#include "abilities/loot/ClaimedReward.h"
#include "battle/hud/StageInfoEnemyWidget.h"
#include "cards/screens/CardItem.h"
#include "castle/buildings/ResourcesSystemService.h"
#include "castle/campaign/CampaignList.h"
#include "castle/campaign/StoryActs.h"
#include "castle/wall/CastleSkillService.h"
#include "castle/wall/WallSkinSelectionData.h"
#include "designer/AllRoots.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "events/arena/ArenaNewsData.h"
#include "events/calendar/EventCalendarInfo.h"
#include "events/eventery/EventData.h"
#include "inbox/messages/MessageOnScreen.h"
#include "inbox/messages/MessageSettings.h"
#include "offers/special/SpecialOfferService.h"
#include "offers/spending/SpendingRewardsService.h"
#include "quests/IRateUs.h"
#include "quests/LevelUpInfo.h"
#include "shop/PurchaseScreens.h"
#include "ui/dialogs/DefaultConfirmScreenData.h"
#include "ui/dialogs/InfoScreenData.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/tooltips/TooltipScreenSceneryData.h"

#include <cstring>

namespace Corvane {
namespace {

struct NoOpinion final : IRateUs {
    void OpenNativeReview() override { }
    void NotLikeGame() override { }
};

struct PlayCoveredScreens : testing::Test {
    Player player;
    ISceneryService& sceneries = player.Service<ISceneryService>();

    void Settle()
    {
        player.Wait(0.1);
        player.WaitUntil([this] { return !sceneries.IsProcessRunning(); }, "the screens");
    }
    void PressBack()
    {
        player.PressBack();
        Settle();
    }
    static RewardInfo Coins(int count)
    {
        RewardInfo reward;
        reward.Rewards = {{Named<ItemSettingsID>("Items/Currencies/Coins"), count}};
        reward.RewardInventoryUids = {-1};
        return reward;
    }
    static ChestRewardData Sack(int coins)
    {
        ChestRewardData sack;
        sack.Chests.push_back({{}, Coins(coins)});
        return sack;
    }
    /// Something for each screen that doesn't open without.
    SceneryData Everything() const
    {
        DefaultConfirmScreenData question;
        question.Text = "Really?";
        LevelUpInfo level;
        level.LevelToAnnounce = 2;
        StoryActScreenData act;
        act.StoryActSettingId = player.Service<StoryActs>().GetActs(StageDifficulty::Common).front();
        ResourceVendorScreenData building;
        building.Vendor = Named<ResourcesVendorSettingId>("ResourcesVendor/Vendors/Stardust Mine");
        auto& skills = player.Service<CastleSkillService>();
        SceneryData all{Sack(7), Coins(7), InfoScreenData(LocalizedTermId("EXIT_TEXT")), question, level, act,
            building, MessageOnScreen(Named<MessageSettingId>("MessageCenter/Letters/Tavern")),
            ShownBonusAbility(CardNamed("Another Barrel")),
            CardItem(Named<UnitSettingId>("Items/Units/Snare")),
            EnemyInfoData(Named<EnemySettingId>("Enemies setting/Classes/Grunt")),
            SkillSelectionData(skills, skills.GetAllSkills().front().GetGuid()),
            SpecialOfferToShow(Named<SpecialOfferSettingID>("SpecialOffer/Market Day")),
            TooltipScreenSceneryData::Of(Coins(1).Rewards.front()),
            WallSkinSelectionData(Named<WallSkinSettingsId>("Castle Wall/Wall/Wall Skins/Stone")),
            EventCalendarInfo(), ArenaNewsData(), EventData()};
        const auto purchase = std::make_shared<PurchaseQuestion>();
        purchase->Product = Named<ShopProductSettingsId>("Shop/Goods/Golden Chest");
        all.Add(purchase);
        all.Add(std::make_shared<NoOpinion>());
        return all;
    }
    /// Canvases that record their picture again though it is the same: on a phone that is warmth and battery.
    std::string PaintedInVain()
    {
        struct Picture {
            eng::Handle<eng::Canvas> Canvas;
            uint64_t Version;
            std::vector<eng::PaintVertex> Vertices;
        };
        std::vector<Picture> before;
        for (eng::Canvas* canvas : AllOf<eng::Canvas>())
            before.push_back({canvas, canvas->picture().version, canvas->picture().vertices});
        constexpr int Frames = 10;
        for (int frame = 0; frame < Frames; ++frame)
            player.Advance();
        std::string names;
        for (const Picture& old : before) {
            if (!old.Canvas || old.Canvas->picture().version < old.Version + Frames - 1)
                continue;
            const std::vector<eng::PaintVertex>& now = old.Canvas->picture().vertices;
            const bool isSame = std::ranges::equal(now, old.Vertices,
                [](const auto& a, const auto& b) { return std::memcmp(&a, &b, sizeof a) == 0; });
            if (isSame)
                names += eng::path(old.Canvas.get()) + "\n";
        }
        return names;
    }
    /// The back key or any button leads away from the top scenery.
    bool HasWayOn()
    {
        const std::vector<ScenerySettingId> before = sceneries.GetSceneryStack();
        PressBack();
        for (int rest = 0; rest < 3; ++rest) { // some show what they have to show before they close
            for (const auto& [button, pixel] : player.FreeButtons()) {
                if (sceneries.GetSceneryStack() != before)
                    return true;
                player.Tap(pixel);
                Settle();
            }
            player.Wait(2);
        }
        return sceneries.GetSceneryStack() != before;
    }
};

TEST_F(PlayCoveredScreens, ComeBackWithAWayOn)
{
    const std::set<std::string_view> others{"Hub", "Battle", "Map", // the worlds themselves
        "WaitForInternet", "WaitForStore", "ForceUpdate", // who covers these goes with them
        "Win", "Lose", "ArenaWin", "DungeonWin", "EmpireWin", "EmpireRevive", "ExitGameplay", "BattleDetails",
        "CardChoice", "BossCardChoice", "CardsOfRun", "Countdown"}; // only after or in a battle
    player.HasWon(12);
    const auto& known = *SettingsManager::Get<GameScenerySettingCollection>();
    int shown = 0;
    for (const ScenerySettingId& scenery : known.GetAllSettingIds()) {
        if (others.contains(scenery->GetName()))
            continue;
        SCOPED_TRACE(scenery->GetName());
        sceneries.Show(scenery, Everything());
        Settle();
        if (sceneries.GetTopScenery() != scenery) { // it needs an event that isn't there
            eng::detach(sceneries.CloseUntil(known.MainScenery, ISceneryService::Included::No));
            Settle();
            continue;
        }
        ++shown;
        player.Wait(2);
        EXPECT_EQ(PaintedInVain(), "");
        const ScenerySettingId covers[] = {known.ItemReward, Named<ScenerySettingId>("Sceneries/Quests")};
        for (const ScenerySettingId& cover :
            covers) { // one that wants to be alone over the world, and a page
            sceneries.Show(cover, {Sack(3)});
            Settle();
            player.Wait(3);
            eng::detach(sceneries.CloseTopScenery());
            Settle();
        }
        player.Wait(1);
        EXPECT_EQ(sceneries.GetTopScenery()->GetName(), scenery->GetName());
        EXPECT_TRUE(HasWayOn());
        eng::detach(sceneries.CloseUntil(known.MainScenery, ISceneryService::Included::No));
        Settle();
    }
    EXPECT_GT(shown, 60);
}

TEST_F(PlayCoveredScreens, TwoRewardsAtOnceAreBothSeen)
{
    const eng::Task<> first = ShowReward(player.Context(), Coins(111));
    const eng::Task<> second = ShowReward(player.Context(), Coins(222));
    player.ComeTo("Reward");
    std::string seen;
    for (int taps = 0; player.Scenery() == "Reward" && taps < 10; ++taps) {
        player.Wait(2);
        for (const char* count : {"111", "222"})
            if (player.Sees(count))
                seen += std::string(count) + (first.pending() ? " " : "! ");
        player.Tap("Go on");
        Settle();
    }
    player.Wait(0.3); // the last one fades away
    EXPECT_EQ(seen, "222 111 ");
    EXPECT_FALSE(first.pending() || second.pending());
    EXPECT_EQ(player.Scenery(), "Hub");
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
