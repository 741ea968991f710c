/*
 * Builds tutorial modifiers from JSON, runs them in a small game and counts what the inventory
 * holds afterwards. Each test adds its settings first, since processing a modifier starts the
 * game. The last test hangs its modifiers on a tutorial instead, and lets an event and the passing
 * time do the rest.
 */
#include "Reports.h"
#include "TestGame.h"
#include "battle/run/GameService.h"
#include "cards/CharacterInventoryService.h"
#include "engine/data/DescribedJson.h"
#include "engine/ui/Group.h"
#include "engine/ui/ScrollView.h"
#include "framework/commands/ICommandService.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/CurrencySettings.h"
#include "inventory/items/UnitInventory.h"
#include "tutorial/TutorialService.h"
#include "tutorial/TutorialSetting.h"

namespace Corvane {
namespace {

struct ModifiersTest : testing::Test {
    TestGame Game;
    Reports Told;
    const ItemSettingsID Coins{Game.Add<CurrencySettings>("Coins")};
    const ItemSettingsID Scrolls{Game.Add<CurrencySettings>("Scrolls")};

    /// As designers write them.
    std::unique_ptr<TutorialDataModifier> Make(const std::string& json)
    {
        // The text begins with the quoted type and may go on with fields: "X", "a": 1 becomes
        // {"$type": "X", "a": 1}. Without the type in front no modifier could be chosen.
        return eng::makeFromJson<TutorialDataModifier>(eng::Json::parse("{\"$type\": " + json + "}", "test"));
    }
    void Process(const std::string& json)
    {
        Game.Start();
        Game.Run(Make(json)->Process(Game.Context.Service<IContextProvider>()));
    }
    int Count(const ItemSettingsID& item)
    {
        return Game.Service<IInventoryController>().GetItemsCountByID(item);
    }
    static std::string Quoted(const SettingObject& settings) { return "\"" + settings.GetId() + "\""; }
};

TEST_F(ModifiersTest, GiveOnlyWhatIsMissing)
{
    auto& helmet = Game.Add<EquipmentSetting>("Helmet");
    helmet.m_CoinSettingID = Coins;
    helmet.m_ScrollSettingID = Scrolls;
    const std::string pay
        = "\"TutorialGiveEquipmentUpgradeResourcesModifier\", \"m_EquipmentId\": " + Quoted(helmet);
    Process(pay);
    EXPECT_TRUE(Told.tell("Helmet")) << "he has none yet";
    EXPECT_EQ(Count(Coins), 0);
    // Now he owns the helmet, along with 30 coins and 5 scrolls, which count towards the price.
    Game.Service<IInventoryController>().ClaimReward(
        {{ItemSettingsID(helmet.GetGuid())}, {Coins, 30}, {Scrolls, 5}});
    // The first round fills the 30 coins up to the price, the second finds nothing missing. If the
    // modifier gave the whole price each time, the coins would grow beyond it. The 5 scrolls are
    // enough already.
    for (int i = 0; i < 2; ++i) {
        Process(pay);
        EXPECT_EQ(Count(Coins), EquipmentSetting::GetCoinCostAt(1));
        EXPECT_EQ(Count(Scrolls), 5);
    }
}

TEST_F(ModifiersTest, PayForTheNextLevelOfACard)
{
    auto& archer = Game.Add<BaseUnitSetting>("Archer", Game.Settings<UnitsSettingCollection>());
    archer.m_CardType = UnitCardType::Hero;
    archer.m_CanBeUnlocked = true;
    UpgradePriceData price;
    price.PuzzleRequired = 3;
    price.TotalCost = {{Coins, 50}};
    archer.m_UpgradePriceData = {price, {}}; // the last level has nothing to pay
    // The text ends before its last value, so that both calls differ only in true or false.
    const std::string pay = "\"TutorialGiveUnitUpgradeResourcesModifier\", \"m_UnitId\": " + Quoted(archer)
        + ", \"m_AlsoGivePuzzlePieces\": ";
    Process(pay + "false");
    EXPECT_EQ(Count(Coins), 50);
    EXPECT_EQ(Count(ItemSettingsID(archer.GetGuid())), 0);
    // The 50 coins of the first call are still there, so this one adds only the 3 puzzle pieces.
    Process(pay + "true");
    EXPECT_EQ(Count(Coins), 50);
    EXPECT_EQ(Count(ItemSettingsID(archer.GetGuid())), 3);
}

TEST_F(ModifiersTest, GiveNothingTwiceWhenTheyShouldnt)
{
    const std::string give = "\"TutorialAddInventoryItemModifier\", \"m_Items\": [{\"Sid\": \""
        + Coins.toText() + "\", \"Count\": 7}], \"m_SkipIfAlreadyOwned\": ";
    Process(give + "true");
    Process(give + "true");
    EXPECT_EQ(Count(Coins), 7);
    // Without the check for what he owns, the 7 coins come on top of the 7 he has.
    Process(give + "false");
    EXPECT_EQ(Count(Coins), 14);
}

TEST_F(ModifiersTest, LetTheGameStandNoLongerThanTheTutorial)
{
    auto& tutorial = Game.Add<TutorialSetting>("Pause", Game.Settings<TutorialCmdSettingCollection>());
    const CommandEventId event{eng::Guid::random()};
    Game.Settings<TutorialCommonSetting>().OverlayManager = eng::AssetAddress("templates/tutorial/Overlays");
    tutorial.m_StartUpCmdSetup.Events = {event};
    // The pause is listed before the wait, so the game already stands while the tutorial waits.
    tutorial.InitMods.push_back(Make("\"GamePauseModifier\", \"m_PauseGame\": true"));
    tutorial.InitMods.push_back(Make("\"WaitForScenery\", \"m_WaitForScenery\": \"\""));
    Game.Service<ICommandService>().ProcessEvent(event);
    // After 9 s the game still stands, after 11 s it runs again: the wait is given up in between,
    // and the pause must end with it.
    Game.Advance(9);
    EXPECT_FALSE(Game.Service<GameService>().GameRunning());
    Game.Advance(2);
    EXPECT_TRUE(Game.Service<GameService>().GameRunning()) << "nobody waits for ever with tied hands";
    EXPECT_TRUE(Told.tell("nothing leads to"));
}

} // namespace
} // namespace Corvane
