/*
 * Checks widgets on a page that exists just for these tests: how they move while their screen
 * opens, how they answer taps, holds and blocked input, when they close the page, and how they
 * show an amount against its limit. The fixture registers the page as a scenery, and each test
 * opens it with Show. The tests then find parts by name, or act as the player and look at what is
 * on screen.
 */
#include "core/ui/TextHandler.h"
#include "engine/data/DescribedJson.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "framework/Condition.h"
#include "inventory/IInventoryController.h"
#include "inventory/InventorySetting.h"
#include "play/Player.h"
#include "ui/dialogs/OkDialogData.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/ScenerySetting.h"
#include "ui/screens/ScreenView.h"

namespace Corvane {
namespace {

/// A player before the page that shows the widgets of which no screen needs one now.
struct WidgetGallery : testing::Test {
    // Comes before Page because members are built in this order, and the scenery is added to the
    // settings of the player's game.
    Player Someone;
    ScenerySetting& Page = SettingsManager::Add<ScenerySetting>("Widgets");

    WidgetGallery()
    {
        Page.AnyScene = true;
        Page.ScreenTemplate = eng::AssetAddress("templates/pictures/Widgets");
        // The page's id serves for its screen too, so Holds can fill both kinds of condition from
        // one Guid.
        Page.ScreenId = Page;
    }
    ShowSceneryOperation Show() { return Someone.Service<ISceneryService>().Show(Page); }
    // Looks through the direct children of the topmost screen, not deeper. While another screen
    // covers the page, the search goes through that one, and a name it lacks throws.
    const eng::Object& Part(const std::string& name)
    {
        const auto* screen = Someone.Service<ISceneryService>().GetTopScreen();
        for (const eng::Object* child : screen->object().children())
            if (child->name() == name)
                return *child;
        throw eng::Error(eng::ErrorKind::Argument, name);
    }
    float Alpha(const char* name) { return Part(name).get<eng::Group>()->alpha(); }
    bool Plays(const char* name) { return Part(name).get<eng::ClipPlayer>()->isPlaying(); }
    // Builds the condition from its type name and asks it at once. Names that begin with
    // "ConditionScreen" get the id as m_ScreenId, the others as m_SceneryId:
    // "ConditionScreenIsOnTop" takes the first, "ConditionLastSeenScenery" the second.
    bool Holds(const std::string& condition)
    {
        const std::string page = R"("m_SceneryId": ")" + Page.GetGuid().toShortText() + "\"";
        const std::string screen = R"("m_ScreenId": ")" + Page.GetGuid().toShortText() + "\"";
        const bool isOfScreen = condition.starts_with("ConditionScreen");
        return eng::makeFromJson<Condition>(
            eng::Json::parse(R"({"$type": ")" + condition + "\", " + (isOfScreen ? screen : page) + "}"))
            ->Holds(Someone.Root->GetContext());
    }
};

// Follows one opening at 0.2, 1 and 1.7 seconds, so the waits belong to the lengths of the clips
// on the page. Changing one of them shifts the checks after it.
TEST_F(WidgetGallery, MovesWithItsScreen)
{
    EXPECT_FALSE(Holds("ConditionScreenIsOnStack"));
    EXPECT_TRUE(Holds("ConditionLastSeenScenery")) << "nobody has seen it lately";
    // The task stays pending until the opening has ended, which is later than the moment when most
    // parts have arrived.
    const eng::Task<ScreenView*> shown = Show().WaitForShow();
    Someone.Wait(0.2);
    EXPECT_EQ(Alpha("Late"), 0) << "it waits for the others";
    EXPECT_LT(Part("Slides").localScale().x, 1);
    EXPECT_TRUE(Plays("Once"));
    Someone.Wait(0.8);
    EXPECT_GT(Alpha("Late"), 0.9f);
    EXPECT_EQ(Part("Slides").localScale().x, 1);
    EXPECT_TRUE(shown.pending()) << "the longest clip ends later";
    EXPECT_FALSE(Holds("ConditionSceneryTopAndReady"));
    Someone.Wait(0.7);
    EXPECT_FALSE(shown.pending());
    EXPECT_TRUE(Holds("ConditionSceneryTopAndReady"));
    EXPECT_TRUE(Holds("ConditionScreenIsOnTop"));
    EXPECT_FALSE(Holds("ConditionLastSeenScenery"));

    {
        // The block lasts as long as the subscription, and the end of this scope lifts it.
        const eng::Subscription block = Someone.Service<IInputBlockingService>().Block();
        EXPECT_FALSE(Part("Controls").get<eng::Group>()->isInteractable());
    }
    EXPECT_TRUE(Part("Controls").get<eng::Group>()->isInteractable());
    EXPECT_EQ(Part("Lamp").get<eng::Image>()->sprite().text(), "icons/star");
    EXPECT_TRUE(Someone.Sees("13")) << "the stage that opens the arena";
    Someone.Tap("Event");
    Someone.Wait(1);
    // The text has to be there between Hold and LetGo and be gone right after.
    Someone.Hold(Someone.PixelOf("Hold"));
    Someone.Wait(0.1);
    EXPECT_TRUE(Someone.Sees("as long as you hold"));
    Someone.LetGo();
    Someone.Wait(0.1);
    EXPECT_FALSE(Someone.Sees("as long as you hold"));

    Someone.Service<ISceneryService>().Show(
        Named<ScenerySettingId>("Sceneries/Info"), {OkDialogData("12 of 30 archers")});
    Someone.ComeTo("Info");
    EXPECT_TRUE(Someone.Sees("12 of 30 archers"));
    Someone.PressBack();
    Someone.ComeTo("Widgets");
    // Coming back from the dialog must not play the opening clip again.
    EXPECT_FALSE(Plays("Once")) << "it wasn't opened anew";
    Someone.Tap("Home");
    Someone.ComeTo("Hub");
    EXPECT_EQ(Someone.Errors, "");
}

// Two rounds from the same page: without the pass, going back from "Vip" leads to the page, and
// with it the page closes and the hub appears. The pass is claimed while "Vip" covers the page, so
// the page has to notice on its return.
TEST_F(WidgetGallery, ClosesForWhoComesBackWithTheGoldPass)
{
    Show();
    for (const char* back : {"Widgets", "Hub"}) {
        Someone.ComeTo("Widgets");
        Someone.Tap("Passes");
        Someone.ComeTo("Vip");
        // A comparison of two char pointers would compare addresses, hence the string.
        if (back == std::string("Hub"))
            Someone.Service<IInventoryController>().ClaimReward(
                {{Named<ItemSettingsID>("Items/VIPSystem/Passes/Treasurer")}});
        Someone.PressBack();
        Someone.ComeTo(back);
        // A second later the scenery must still be the same, so a page that closes late is noticed
        // too.
        Someone.Wait(1);
        EXPECT_EQ(Someone.Scenery(), back);
    }
    EXPECT_EQ(Someone.Errors, "");
}

// The limit is 100 with 20 to spare. At 100 and 120 the text keeps its usual colour, and at 121 it
// changes, while the number shown after the slash stays 100.
TEST_F(WidgetGallery, CountsWhatHasALimit)
{
    const auto dice = Named<ItemSettingsID>("Items/Currencies/Feast Dice");
    ItemLimits limit;
    limit.Item = dice;
    limit.Max = 100;
    limit.Overflow = 20;
    // The settings are handed out as const. The limit goes in before Show, so the counter finds it
    // when the page opens.
    const_cast<InventorySetting&>(*SettingsManager::Get<InventorySetting>()).m_Limits.push_back(limit);
    Show();
    Someone.ComeTo("Widgets");
    std::vector<const TextHandler*> texts;
    Part("Counter").below(texts);
    ASSERT_EQ(texts.size(), 1u);
    EXPECT_EQ(texts[0]->GetText(), "0/100");
    // The colour at 0 of 100 is what the later ones are compared with.
    const eng::Colour usual = texts[0]->GetColor();
    for (const auto& [owned, isTooMuch] : {std::pair(100, false), {120, false}, {121, true}}) {
        auto& inventory = Someone.Service<IInventoryController>();
        // Claims just the difference to what is owned: 100, then 20, then 1.
        inventory.ClaimReward({{dice, owned - inventory.GetItemsCountByID(dice)}});
        Someone.Wait(1.5); // it rolls there
        EXPECT_EQ(texts[0]->GetText(), std::to_string(owned) + "/100");
        EXPECT_EQ(texts[0]->GetColor() != usual, isTooMuch) << owned;
    }
}

} // namespace
} // namespace Corvane
