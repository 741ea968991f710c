/*
 * Builds conditions from JSON, as settings do, and asks each one about the same player, who has 99
 * coins, level 10 and two units that are not unlocked. A case gives the type and fields as text,
 * the item to put into it and the expected answer. The cases share one game, so none of them may
 * change it.
 */
#include "TestGame.h"

#include "engine/data/DescribedJson.h"
#include "framework/Condition.h"
#include "inventory/InventoryController.h"
#include "inventory/items/CurrencySettings.h"
#include "inventory/items/UnitInventory.h"
#include "quests/IUserLevelData.h"
#include "userdata/CommonData.h"

namespace Corvane {
namespace {

TEST(ItemConditions, AskWhatThePlayerOwns)
{
    TestGame game;
    const ItemSettingsID coins(game.Add<CurrencySettings>("coins"));
    auto& archer = game.Add<BaseUnitSetting>("archer", game.Settings<UnitsSettingCollection>());
    archer.m_CanBeUnlocked = true;
    auto& mage = game.Add<BaseUnitSetting>("mage", game.Settings<UnitsSettingCollection>());
    mage.m_UpgradePriceData.resize(1); // level 1 is its highest
    auto& inventory = game.Service<InventoryController>();
    inventory.ClaimReward({{coins, 99}}, {});
    // Set directly and announced by nobody, which is what the last two cases ask about.
    game.UserData<CommonData>().SetLevel(10);
    struct Case {
        const char* Text; // # stands for the item
        const ItemSettingsID Item;
        bool IsTrue;
    };
    // The archer has no price table and can rise, while the mage's table of one entry ends at
    // level 1. none is an empty id.
    const ItemSettingsID card(archer), grown(mage), none;
    // The archer's card exists with a count of 0, so it passes both as an item that is there and
    // as one the player doesn't have. For the repeatable level, 10 is a multiple of 5 but leaves 2
    // when divided by 4. A D of 0 needs an answer without a division.
    const Case cases[] = {
        {R"("ConditionUserHasItem","m_Item":"#","m_Compare":"BiggerEqual","m_ItemCount":99)", coins, true},
        {R"("ConditionUserHasItem","m_Item":"#","m_Compare":"BiggerEqual","m_ItemCount":100)", coins, false},
        {R"("ConditionUserHasItem","m_Item":"#","m_OnlyHasItem":true)", card, true}, // an empty stack
        {R"("ConditionUserDoesNotHaveItem","m_Item":"#")", card, true},
        {R"("ConditionUserDoesNotHaveItem","m_Item":"#")", coins, false},
        {R"("ConditionUnitLevel","m_UnitId":"#")", card, true}, // cards begin at level 1
        {R"("ConditionUnitLevel","m_UnitId":"#","C":"Equal")", none, true}, // no card has none
        {R"("ConditionUnitCanRise","m_UnitId":"#")", card, true},
        {R"("ConditionUnitCanRise","m_UnitId":"#")", grown, false},
        {R"("ConditionUnitCanRise","m_UnitId":"#","m_CanRise":false)", grown, true},
        {R"("ConditionUnitAvailable","I":"#")", card, false},
        {R"("ConditionUnitAvailable","I":"#","A":false)", card, true},
        {R"("ConditionHeroCardLevel","m_HeroUnit":"#")", card, false},
        {R"("ConditionNoEquipmentUpgraded")", none, true},
        {R"("ConditionUserLevel","C":"BiggerEqual","L":10)", none, true},
        {R"("ConditionUserLevel","C":"Smaller","L":10)", none, false},
        {R"("ConditionUserLevelRepeatable","D":5)", none, true},
        {R"("ConditionUserLevelRepeatable","D":4)", none, false},
        {R"("ConditionUserLevelRepeatable","D":0,"M":10)", none, true},
        {R"("ConditionHasUserLevelToAnnounce")", none, true},
        {R"("ConditionHasUserLevelToAnnounce","m_Active":false)", none, false},
    };
    for (const Case& c : cases) {
        // Text begins with the bare name of the type, which becomes the value of $type; the fields
        // follow it in the same object.
        std::string text = std::string(R"({"$type":)") + c.Text + "}";
        // Only the first # is replaced, so a case can name its item in one place. Texts without
        // one stay as they are.
        if (const size_t at = text.find('#'); at != std::string::npos)
            text.replace(at, 1, c.Item.toText());
        const auto condition = eng::makeFromJson<Condition>(eng::Json::parse(text, "a condition"));
        EXPECT_EQ(IsTrue(condition.get(), game.Context), c.IsTrue) << text;
    }
}

} // namespace
} // namespace Corvane
