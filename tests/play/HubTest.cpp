#include "abilities/loot/ChestService.h"
#include "abilities/loot/ChestSetting.h"
#include "abilities/loot/ClaimedReward.h"
#include "battle/agents/units/CharacterLL.h"
#include "battle/run/GameplayService.h"
#include "battle/run/MatchData.h"
#include "battle/run/StagePlayer.h"
#include "cards/CardService.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "castle/campaign/StoryActs.h"
#include "castle/hub/StoryActScrollViewWidget.h"
#include "designer/AllRoots.h"
#include "engine/render/ModelRenderer.h"
#include "engine/text/Texts.h"
#include "engine/ui/Label.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "inventory/items/TokenSettings.h"
#include "inventory/items/UnitInventory.h"
#include "quests/Deeds.h"
#include "quests/IUserLevelData.h"
#include "quests/UserLevelSettings.h"
#include "quests/system/QuestSystemService.h"
#include "shop/IPurchaseService.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenElements.h"
#include "ui/scrolling/ZoomableScrollRect.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

struct HubPlayer : StagePlayer {
    void OpenWorld() // from the hub
    {
        ComeTo("Hub");
        Tap("Map");
        ComeTo("Map");
        Tap("World");
        ComeTo("World");
    }
    static bool Stands(std::string_view name) // in the world
    {
        return std::ranges::any_of(AllOf<eng::ModelRenderer>(),
            [&](const eng::ModelRenderer* model) { return model->object().name() == name; });
    }
    void WinWholly(size_t stage) // with its chests opened
    {
        auto& castle = Service<CastleService>();
        const StageSettingId id = castle.GetMainCastleId()->Stages[stage];
        castle.UpdateStageData(id, 1, 60, StageDifficulty::Common);
        for (const StageClearRewardType chest : CommonChests)
            Service<StageRewards>().MarkCollected(id, chest);
    }
    std::string Goal() const // that the hub names
    {
        for (const eng::Label* label : AllOf<eng::Label>())
            if (label->object().name() == "Text" && label->object().parent()->name() == "Quest")
                return label->text();
        return {};
    }
    int Coins() const
    {
        return Service<IInventoryController>().GetItemsCountByID(
            SettingsManager::Get<ItemSettingsCollection>()->CoinID);
    }
    /// "**- 3": the stars of the first stage, and how many of its chests are open.
    std::string Campaign() const
    {
        std::string text;
        int open = 0;
        for (const StageClearRewardType chest : CommonChests) {
            const StageClearRewardState state
                = Service<StageRewards>().GetStageClearRewardState(Stage, chest);
            text += state == StageClearRewardState::Locked ? '-' : '*';
            open += state == StageClearRewardState::Collected;
        }
        return text + " " + std::to_string(open);
    }
};

TEST(PlayHub, ShowsTheCommanderAlsoWithAnotherWeapon)
{
    HubPlayer player;
    player.ComeTo("Hub");
    player.Wait(2);
    auto& cards = player.Service<CardService>();
    cards.UseUnlockToken(*dynamic_cast<const UnitCardUnlockTokenSetting*>(
                             Named<ItemSettingsID>("Items/Tokens/Bombard Token").GetSettings()),
        1);
    player.ComeTo("CardUnlocked");
    player.Wait(1);
    player.Tap("Go on");
    player.ComeTo("Hub");
    player.Tap("Tabs > Cards");
    player.Wait(1);
    cards.Equip(cards.GetCard(Named<UnitSettingId>("Items/Units/Bombard"))->ItemUID());
    player.Tap("Tabs > Home");
    player.ComeTo("Hub");
    player.Wait(2);
    EXPECT_EQ(AllOf<CharacterLL>().size(), 1U);
}

TEST(Hub, LeadsANewPlayerIntoTheFirstBattleAndOn)
{
    HubPlayer player;
    player.ComeTo("Hub");
    EXPECT_TRUE(HubPlayer::Stands("Keep"));
    EXPECT_TRUE(player.Sees("Stage 1"));
    EXPECT_FALSE(player.Sees("Won star"));
    eng::Texts::current().setLanguage("de");
    EXPECT_TRUE(player.Sees("Etappe 1"));
    eng::Texts::current().setLanguage("en");

    player.Tap("Map");
    player.ComeTo("Map");
    EXPECT_TRUE(player.Sees("Sunlit Fields"));
    player.Tap("Back");
    player.ComeTo("Hub");

    player.Tap("Battle");
    player.ComeTo("Battle");
    player.FightOn();
    player.ComeTo("Hub");
    player.WaitUntil(
        [&] {
            EXPECT_FALSE(player.Sees("Replay stage 1")) << "who has just won wants to go on";
            return player.Sees("Waiting chest");
        },
        "the chests");
    const eng::Vec2 button = player.PixelOf("Waiting chest");
    player.WaitUntil([&] { return player.Sees("Battle > Label"); }, "the next stage");
    player.Wait(0.5);
    EXPECT_EQ(player.PixelOf("Waiting chest"), button) << "a finger may be on its way there";

    const int coins = player.Coins();
    const eng::Vec2 battle = player.PixelOf("Battle");
    player.Tap("Waiting chest"); // goes back, and opens all of the first stage
    player.Wait(0.2);
    player.Tap(battle); // too late: he has asked for the chests
    player.ComeTo("Reward");
    player.WaitUntil(
        [&] {
            if (player.Scenery() == "Reward")
                player.Tap("Go on");
            return player.Scenery() == "Hub" && !player.Sees("Won star");
        },
        "the stage that comes next, now that all chests are open");
    EXPECT_GT(player.Coins(), coins);
    EXPECT_FALSE(player.Sees("Waiting chest"));
    const std::string campaign = player.Campaign();
    EXPECT_FALSE(campaign.ends_with(" 0")) << campaign;
    const int kept = player.Coins();

    player.CloseGame();
    player.OpenGame();
    player.ComeTo("Hub");
    EXPECT_TRUE(player.Sees("Stage 2"));
    EXPECT_EQ(player.Campaign(), campaign);
    EXPECT_EQ(player.Coins(), kept);
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(Hub, BeginsABattleAtTheFirstTapAndTakesNoOtherThen)
{
    HubPlayer player;
    player.ComeTo("Hub");
    player.Tap("Battle");
    player.ComeTo("Battle");
    player.FightOn();
    player.WaitUntil(
        [&] {
            return std::ranges::any_of(AllOf<StoryActScrollViewWidget>(), [&](const auto* list) {
                return list->IsScrolling() && list->SelectedPair().StageSettingId != player.Stage;
            });
        },
        "the next stage, on its way in");
    player.Tap("Battle");
    player.ComeTo("Battle");
    EXPECT_EQ(player.Run().GetMatchData()->StageId, StageNamed("02 Old Mill"));

    player.HurtWall(2);
    player.FightOn();
    player.WaitUntil([&] { return !player.Service<IInputBlockingService>().IsInputBlocked(); }, "free hands");
    const eng::Vec2 chest = player.PixelOf("Waiting chest");
    player.Tap("Battle");
    player.Wait(0.5); // buttons ignore faster taps
    player.Tap(chest);
    player.ComeTo("Battle");
    EXPECT_TRUE(player.Campaign().ends_with(" 0")) << "chests that nobody saw: " << player.Campaign();
    EXPECT_EQ(player.Errors, "");
}

TEST(Hub, LeadsToEachClosedChest)
{
    HubPlayer player;
    player.ComeTo("Hub");
    auto& castle = player.Service<CastleService>();
    for (size_t i = 0; i < 5; ++i)
        castle.UpdateStageData(castle.GetMainCastleId()->Stages[i], 1, 60, StageDifficulty::Common);
    const auto marksThemOnTheMap = [&] {
        player.Tap("Map");
        player.ComeTo("Map");
        const bool hasChests = player.Sees("Closed chest");
        player.Tap("Back");
        player.ComeTo("Hub");
        player.Wait(0.5);
        return hasChests;
    };
    EXPECT_TRUE(marksThemOnTheMap());
    for (int stage = 0; stage < 5; ++stage) {
        player.Tap("Waiting chest");
        player.ComeTo("Reward");
        player.TakeRewards();
        player.ComeTo("Hub");
        player.Wait(1);
    }
    EXPECT_FALSE(player.Sees("Waiting chest"));
    EXPECT_FALSE(player.Service<StageRewards>().FindUncollectedReward(StageDifficulty::Common));
    EXPECT_FALSE(marksThemOnTheMap());
    EXPECT_EQ(player.Errors, "");
}

TEST(Hub, LeadsFromTheLastStageToTheFirstOnHard)
{
    HubPlayer player;
    player.ComeTo("Hub");
    player.HasWon(30);
    player.ComeTo("ActUnlocked");
    player.Tap("Later");
    player.ComeTo("Hub");
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("Stage 30"));
    player.Tap("Stage 1 on hard");
    player.ComeTo("Battle");
    const MatchData& match = *player.Run().GetMatchData();
    EXPECT_EQ(match.StageDifficulty, StageDifficulty::Epic);
    EXPECT_EQ(match.StageId, player.Stage);
    EXPECT_EQ(player.Errors, "");
}

TEST(Hub, GoesOnWithTheHardStagesAfterANewStart)
{
    HubPlayer player;
    player.ComeTo("Hub");
    player.HasWon(30);
    player.ComeTo("ActUnlocked");
    player.Tap("Later");
    auto& castle = player.Service<CastleService>();
    const StageSettingId last = player.Stage->EpicDifficultyRule.OpensAfter;
    castle.UpdateStageData(player.Stage, 1, 60, StageDifficulty::Epic);
    player.Service<StageRewards>().MarkCollected(player.Stage, StageClearRewardType::Fourth);
    for (const StoryActSettingId& act : player.Service<StoryActs>().GetActs(StageDifficulty::Common))
        player.Service<StageRewards>().TakeActReward(act);
    player.CloseGame();
    player.OpenGame();
    player.ComeTo("Hub");
    player.Wait(1);
    EXPECT_TRUE(player.Sees("Stage 2"));
    EXPECT_FALSE(player.Sees("Stage 30"));
    EXPECT_FALSE(player.Sees("Stage 2 on hard")) << "it says so beside its name";

    const auto hasChest
        = [&] { return player.Service<StageRewards>().HasUncollectedReward(last, StageDifficulty::Common); };
    EXPECT_TRUE(hasChest());
    player.Tap("Waiting chest");
    player.TakeRewards();
    player.ComeTo("Hub");
    EXPECT_FALSE(hasChest()) << "though the hub shows no normal stages";
    EXPECT_TRUE(player.Sees("Stage 2"));
    EXPECT_EQ(player.Errors, "");
}

TEST(Hub, TellsWhatOfAChestWasLost)
{
    HubPlayer player;
    player.ComeTo("Hub");
    ChestRewardData opened;
    RewardInfo reward;
    reward.Rewards = {{Named<ItemSettingsID>("Items/Currencies/Coins"), 40}};
    reward.LostRewards = {{Named<ItemSettingsID>("Items/Currencies/Energy"), 5}};
    opened.Chests.push_back({Named<ChestSettingId>("Items/Chests/Wooden Chest"), reward});
    player.Service<ChestService>().Show(std::move(opened));
    player.ComeTo("Reward");
    player.Wait(3);
    EXPECT_TRUE(player.Sees("Tap to open"));
    EXPECT_FALSE(player.Sees("40")) << "it waits";
    player.Tap("Go on");
    player.WaitUntil([&] { return player.Sees("No room"); }, "the energy that didn't fit");
    EXPECT_TRUE(player.Sees("40"));
    EXPECT_EQ(player.Errors, "");
}

TEST(Hub, CallsSeveralChestsYoursOnceTheyAreOpen)
{
    HubPlayer player;
    player.ComeTo("Hub");
    ChestRewardData opened;
    RewardInfo reward;
    reward.Rewards = {{Named<ItemSettingsID>("Items/Currencies/Coins"), 40}};
    for (const char* chest : {"Items/Chests/Wooden Chest", "Items/Chests/Silver Chest"})
        opened.Chests.push_back({Named<ChestSettingId>(chest), reward});
    player.Service<ChestService>().Show(std::move(opened));
    player.ComeTo("Reward");
    player.Wait(1);
    EXPECT_FALSE(player.Sees("All yours!"));
    player.Tap("Go on");
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("All yours!"));
}

TEST(Hub, CountsNoCoinsOfAChestThatIsStillToCome)
{
    Player player(HeadlessGame::Phone{.Frame = 0.3});
    player.WaitForFirstScenery();
    player.ComeTo("Hub");
    player.Wait(3);
    const auto* shown = GetElement(player.Service<ISceneryService>(), "Coins").below<eng::Label>();
    const std::string before = shown->text();
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Options")); // that comes first
    const eng::Task<RewardInfo> opened = player.Service<ChestService>().CollectRewardAndShow(
        Named<ChestSettingId>("Items/Chests/Wooden Chest"), ChestService::Nested::Open, {});
    player.WaitUntil(
        [&] {
            EXPECT_EQ(shown->text(), before);
            return player.Scenery() == "Reward" && player.Service<ISceneryService>().IsTopSceneryReady();
        },
        "the chest");
}

TEST(Hub, CountsTheEnergyOfANewLevelWhenItArrives)
{
    HubPlayer player;
    player.ComeTo("Hub");
    const auto& settings = *player.Root->GetContext().Settings().Require<UserLevelSettings>();
    auto& inventory = player.Service<IInventoryController>();
    inventory.Consume({{SettingsManager::Get<ItemSettingsCollection>()->EnergyID, 15}});
    player.Context().UserData().Require<IUserLevelData>()->SetLevelAsAnnounced(1);
    inventory.ClaimReward({{settings.m_XpItem, settings.GetAbsoluteXpForLevel(2)}});
    player.Tap("Map");
    player.ComeTo("Map");
    player.Tap("Back");
    player.WaitUntil(
        [&] {
            EXPECT_FALSE(player.Sees("25/30"));
            return player.Scenery() == "LevelUp";
        },
        "the new level");
    player.ComeTo("LevelUp");
    player.Tap("Close");
    player.ComeTo("Hub");
    player.WaitUntil([&] { return player.Sees("25/30"); }, "its energy");
}

TEST(Hub, CountsAChestBeforeItsScreenIsLeft)
{
    struct Ear {
        int Opened = 0;
        void Hear(const Deed& deed) { Opened += deed.Kind == DeedKind::ChestOpened; }
    } ear;
    HubPlayer player;
    player.ComeTo("Hub");
    Messages::Subscribe(DEED_DONE, {&ear, &Ear::Hear});
    const eng::Task<RewardInfo> opened = player.Service<ChestService>().CollectRewardAndShow(
        Named<ChestSettingId>("Items/Chests/Wooden Chest"), ChestService::Nested::Open, {});
    player.ComeTo("Reward");
    EXPECT_TRUE(opened.pending());
    EXPECT_EQ(ear.Opened, 1) << "the game may be killed now";
    Messages::Unsubscribe(DEED_DONE, {&ear, &Ear::Hear});
}

TEST(Hub, ClosesAChestThatHasNoModel)
{
    HubPlayer player;
    player.ComeTo("Hub");
    const auto chest = Named<ChestSettingId>("Items/Chests/Wooden Chest");
    Change(chest).m_OpenRewardTemplate = eng::AssetAddress("templates/nowhere");
    ChestRewardData opened;
    opened.Chests.push_back({chest, {}});
    player.Service<ChestService>().Show(std::move(opened));
    player.ComeTo("Reward");
    EXPECT_NE(player.Errors, "");
    player.Tap("Go on");
    player.ComeTo("Hub");
}

TEST(Hub, OffersEnergyToWhoLacksIt)
{
    HubPlayer player;
    player.ComeTo("Hub");
    const ItemSettingsID energy = SettingsManager::Get<ItemSettingsCollection>()->EnergyID;
    player.Service<IInventoryController>().Consume({{energy, player.Energy() - 4}});
    player.Tap("Battle");
    player.ComeTo("Energy");
    EXPECT_TRUE(player.Sees("4/30"));
    player.Tap("15 more");
    player.ComeTo("BuyProduct");
    player.Tap("Pay");
    player.ComeTo("Energy");
    EXPECT_EQ(player.Energy(), 19);
    player.Tap("Close");
    player.ComeTo("Hub");
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(Hub, TellsWhatIsInAChestBeforeItIsWon)
{
    HubPlayer player;
    player.ComeTo("Hub");
    player.Tap("Missing star");
    player.ComeTo("Tooltip");
    EXPECT_TRUE(player.Sees("Wooden chest"));
    EXPECT_EQ(player.Campaign(), "--- 0");
}

TEST(Hub, LeadsFromTheWorldToALand)
{
    HubPlayer player;
    player.OpenWorld();
    const size_t stages = player.Service<CastleService>().GetMainCastleId()->Stages.size();
    EXPECT_TRUE(player.Sees("Stage 1 of " + std::to_string(stages)));
    for (const char* land : {"Whispering Woods", "Sunlit Fields"}) { // the castle stands behind that plate
        player.Tap(land);
        player.ComeTo("Map");
        EXPECT_TRUE(player.Sees(land));
        player.Tap("World");
        player.ComeTo("World");
    }
    EXPECT_EQ(player.Errors, "");
}

TEST(Hub, ShowsTheCastleBehindItsPageFromTheWorldToo)
{
    HubPlayer player;
    player.OpenWorld();
    EXPECT_FALSE(HubPlayer::Stands("hero-mage"));
    auto* lands = AllOf<ZoomableScrollRect>().front();
    lands->setNormalisedPosition(eng::mix(lands->normalisedPosition(), eng::Vec2(0.5f), 0.2f));
    const eng::Vec2 moved = lands->normalisedPosition();
    player.Tap("Bubble");
    player.ComeTo("Castle");
    EXPECT_TRUE(HubPlayer::Stands("hero-mage")) << "before the castle";
    player.Tap("Back");
    player.ComeTo("World");
    lands = AllOf<ZoomableScrollRect>().front();
    EXPECT_LT(glm::distance(lands->normalisedPosition(), moved), 0.01f) << "it lies as the player left it";
    player.Tap("Back");
    player.ComeTo("Map");
    EXPECT_EQ(player.Errors, "");
}

TEST(Hub, KeepsTheChosenStageThroughALookAtOtherLands)
{
    HubPlayer player;
    player.HasWon(24);
    player.ComeTo("ActUnlocked");
    player.Tap("Later");
    player.ComeTo("Hub");
    player.OpenWorld();
    player.Tap("Whispering Woods");
    player.ComeTo("Map");
    player.Wait(0.5);
    EXPECT_FALSE(player.Sees("Stage 25"));
    player.Tap("Back");
    player.ComeTo("Hub");
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("Stage 25"));
}

TEST(Hub, TellsOnlyWhatIsMissingToOpenALand)
{
    HubPlayer player;
    const auto openWoods = [&] {
        player.OpenWorld();
        player.Tap("Whispering Woods");
        player.ComeTo("Map");
        player.Wait(0.5);
    };
    openWoods();
    EXPECT_TRUE(player.Sees("Win stage 10, and collect 12 stars"));
    player.Tap("Back");
    auto& castle = player.Service<CastleService>();
    for (size_t stage = 0; stage < 10; ++stage) // with one star each
        castle.UpdateStageData(castle.GetMainCastleId()->Stages[stage], 0.1f, 60, StageDifficulty::Common);
    openWoods();
    EXPECT_TRUE(player.Sees("Collect 12 stars"));
    auto& stages = *AllOf<StoryActScrollViewWidget>().front();
    EXPECT_FALSE(player.WaitFor(stages.ShowThing(StageNamed("11 Forest Gate").GetGuid())))
        << "no quest leads past the missing stars";
}

TEST(Hub, KeepsTheHardStagesLockedUntilTheWinterKingFalls)
{
    HubPlayer player;
    auto& castle = player.Service<CastleService>();
    const auto openMap = [&] {
        player.ComeTo("Hub");
        player.Tap("Map");
        player.ComeTo("Map");
    };
    openMap();
    player.Tap("Hard is locked");
    player.Wait(0.2);
    EXPECT_TRUE(player.Sees("Win stage 30 first."));
    player.Tap("Back");
    player.ComeTo("Hub");

    castle.UpdateStageData(player.Stage, 1, 60, StageDifficulty::Common);
    castle.SetDifficulty(StageDifficulty::Epic); // as developers can
    openMap();
    EXPECT_TRUE(player.Sees("Win stage 30 first.")) << "the first hard stage tells the same";
    player.Tap("Back");
    player.ComeTo("Hub");
    castle.SetDifficulty(StageDifficulty::Common);
    openMap();
    EXPECT_TRUE(player.Sees("Hard is locked"));
    player.Tap("Back");
    player.ComeTo("Hub");
    castle.UpdateStageData(player.Stage->EpicDifficultyRule.OpensAfter, 1, 60, StageDifficulty::Common);
    openMap();
    EXPECT_FALSE(player.Sees("Hard is locked"));
    EXPECT_TRUE(player.Sees("Buy raid"));
    auto& shop = player.Service<IPurchaseService>();
    const auto raid = Named<ShopProductSettingsId>("Shop/Products/Raid");
    shop.SetProductPriceTier(raid, shop.GetNumberOfPriceTiers(raid).Count,
        player.Service<ITimeService>().Now() + eng::TimeSpan::ofHours(30));
    player.Wait(0.5);
    player.Tap("Buy raid");
    player.ComeTo("Tooltip");
    EXPECT_TRUE(player.Sees(eng::translate("MAP_RAID_INFO")));
    player.Service<ISceneryService>().TryRequestBack();
    player.ComeTo("Map");
    player.Tap("Hard");
    player.Wait(0.5);
    EXPECT_FALSE(player.Sees("Buy raid")) << "it brings the loot of a normal stage";
    EXPECT_EQ(castle.GetSelectedDifficulty(), StageDifficulty::Epic);
    player.Tap("Hard"); // once more changes nothing
    player.Wait(0.5);
    EXPECT_EQ(castle.GetSelectedDifficulty(), StageDifficulty::Epic);
    player.Tap("Battle");
    player.ComeTo("Battle");
    player.FightOn(); // and lose: the hard stages ask for a stronger castle
    player.ComeTo("Hub");
    EXPECT_FALSE(castle.IsStageCleared(player.Stage, StageDifficulty::Epic));
    EXPECT_TRUE(castle.IsStageCleared(player.Stage, StageDifficulty::Common));
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(Hub, AlwaysOffersTheNextBattle)
{
    HubPlayer player;
    player.ComeTo("Hub");
    const auto choose = [&](const char* stage) {
        player.Tap("Map");
        player.ComeTo("Map");
        player.Tap(stage);
        player.Wait(0.5);
        player.Tap("Back");
        player.ComeTo("Hub");
        player.Wait(0.5);
    };
    choose("Boss"); // which is locked
    EXPECT_TRUE(player.Sees("Battle")) << "the player only had a look";
    EXPECT_TRUE(player.Sees("Stage 1"));

    const auto win = [&](size_t stage) {
        player.WinWholly(stage);
        player.Tap("Cards");
        player.ComeTo("Cards");
        player.Tap("Home");
        player.ComeTo("Hub");
        player.Wait(2);
    };
    for (const size_t stage : {0, 1, 2})
        win(stage);
    EXPECT_TRUE(player.Sees("Stage 4"));
    choose("Fold"); // the act, only to see them all
    EXPECT_TRUE(player.Sees("Stage 4"));
    EXPECT_TRUE(player.Sees("Battle"));
    choose("2");
    EXPECT_TRUE(player.Sees("Stage 2")) << "the player wants to go back there";
    win(1);
    EXPECT_TRUE(player.Sees("Stage 4")) << "what comes next";

    auto& castle = player.Service<CastleService>();
    for (size_t stage = 0; stage < 30; ++stage) {
        player.WinWholly(stage);
        castle.UpdateStageData(castle.GetMainCastleId()->Stages[stage], 1, 60, StageDifficulty::Epic);
    }
    player.Tap("Cards");
    player.ComeTo("Cards");
    player.Tap("Home");
    player.ComeTo("ActUnlocked");
    player.Tap("Later");
    player.ComeTo("Hub");
    choose("29");
    win(28);
    EXPECT_TRUE(player.Sees("Replay stage 29")) << "nothing comes next any more";
}

TEST(Hub, ShowsThePassAsSoonAsItsSeasonBegins)
{
    HubPlayer player;
    player.ComeTo("Hub");
    for (size_t stage = 0; stage < 11; ++stage)
        player.WinWholly(stage);
    player.WaitUntil([&] { return player.Sees("Pass"); }, "its button");
}

TEST(Hub, NamesTheNextGoalOfTheCampaignWhateverWasLeftUndone)
{
    const std::pair<int, const char*> goals[]
        = {{13, "Old Bridge"}, {30, "Sunlit Fields"}}; // the latter once more, on hard
    for (const auto& [stages, place] : goals) {
        HubPlayer player;
        player.ComeTo("Hub");
        auto& quests = player.Service<QuestSystemService>();
        player.HasWon(stages);
        player.ComeTo("ActUnlocked");
        player.Tap("Later");
        player.ComeTo("Hub");
        player.Wait(2); // quests open once a second
        for (int chapter = 1; chapter <= 13; ++chapter)
            for (const Quest* quest : quests
                     .GetVendor(Named<QuestSystemVendorSettingId>(
                         eng::format("Quests/Vendors/Chapter {0}", chapter)))
                     .GetQuests())
                quests.ClaimReward(quest->SettingsId());
        player.Wait(0.5);
        EXPECT_NE(player.Goal().find(place), std::string::npos) << player.Goal();
    }
}

TEST(Hub, ShowsWhatAGoalBrings)
{
    const std::pair<const char*, bool> rewards[]
        = {{"Currencies/Coins", false}, {"Scrolls/Gloves Scroll", true}, {"Currencies/Energy", true}};
    HubPlayer player;
    player.ComeTo("Hub");
    for (const auto& [item, standsForItself] : rewards) {
        SCOPED_TRACE(item);
        eng::detach(ShowReward(player.Context(),
            player.Service<IInventoryController>().ClaimReward(
                {{Named<ItemSettingsID>(std::string("Items/") + item), 2}})));
        player.ComeTo("Reward");
        player.Wait(1.5);
        EXPECT_EQ(player.Sees("Picture"), standsForItself) << "only coins come in a sack";
        player.Tap("Go on");
        player.ComeTo("Hub");
    }
}

TEST(Hub, LeadsToTheRewardOfAnActAndOnToTheNext)
{
    HubPlayer player;
    player.ComeTo("Hub");
    for (size_t stage = 0; stage < 10; ++stage)
        player.WinWholly(stage);
    player.Tap("Options");
    player.ComeTo("Options");
    player.Tap("Close");
    player.WaitUntil(
        [&] {
            EXPECT_FALSE(player.Sees("Replay stage 10"));
            return player.Scenery() == "ActUnlocked";
        },
        "the news");
    player.ComeTo("ActUnlocked");
    player.Tap("Go there");
    player.ComeTo("Hub");

    player.Tap("Waiting chest");
    player.ComeTo("ActStory");
    EXPECT_TRUE(player.Sees("Sunlit Fields"));
    player.Tap("Claim");
    player.TakeRewards();
    player.ComeTo("ActStory");
    player.Tap("Close");
    player.ComeTo("Hub");
    player.Wait(0.5);
    EXPECT_FALSE(player.Sees("Waiting chest"));
    EXPECT_TRUE(player.Sees("Stage 11"));
    EXPECT_TRUE(player.Sees("Battle")) << "nothing is left to do in the first act";
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(Hub, LeadsFromTabToTab)
{
    HubPlayer player;
    player.ComeTo("Hub");
    for (const auto& [tab, scenery] :
        {std::pair("Cards", "Cards"), {"Armoury", "Character"}, {"Home", "Hub"}}) {
        player.Tap(tab);
        player.ComeTo(scenery);
    }
    for (const char* page : {"Collection", "Character"})
        EXPECT_FALSE(player.Sees(page)) << page << " shows behind the castle";
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
