/*
 * Plays the game through a scripted player and checks what opens when a chest, goods in the shop,
 * a stage's demand, a linked word or an icon is touched: what it says, what closes it, and what
 * the closing tap still does below. Small helpers bring a fresh player up to an open tooltip, so
 * that tests and pictures start from the same moment. The tests end by comparing Errors with
 * nothing, which catches trouble on the way that no other check asks about. The Draw functions
 * check nothing and leave a picture, under the names in the table at the end.
 */
#include "Pictures.h"
#include "battle/run/StagePlayer.h"
#include "castle/campaign/CastleService.h"
#include "core/ui/KeywordLinkHandler.h"
#include "engine/app/Window.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "inbox/messages/MessageCenterService.h"
#include "inventory/CurrencyFlyoverService.h"
#include "inventory/IInventoryController.h"
#include "inventory/RewardInfo.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenView.h"

namespace Corvane {
namespace {

/// Touches the first chest on the quests' bar.
void AskAboutAChest(Player& player)
{
    // Returns with the tooltip open above the quests. The callers rely on that: their next tap is
    // the one that closes it.
    player.ComeTo("Hub");
    player.HasWon(4);
    player.Tap("Quests");
    player.ComeTo("Quests");
    player.Tap("Today");
    player.Wait(0.5);
    player.Tap("reward2");
    player.ComeTo("Tooltip");
    player.Wait(0.3);
}

TEST(PlayTooltips, TellWhatWasTouchedAndCloseWithAnyTap)
{
    Player player;
    AskAboutAChest(player);
    EXPECT_TRUE(player.Sees("Wooden chest"));
    // A bare point instead of a name, so the tap is aimed neither at the tooltip nor at the chest.
    player.Tap({30, 30});
    // Coming back to the quests is awaited first; looked for any earlier, the text could still be
    // there while the tooltip closes.
    player.ComeTo("Quests");
    EXPECT_FALSE(player.Sees("Wooden chest"));
    EXPECT_EQ(player.Errors, "");
}

// The closing tap goes through to a button below, with one exception: on the very thing that was
// asked about it must not open the same tooltip again.
TEST(PlayTooltips, LeaveTheTapThatClosesThemToTheButtonBelow)
{
    Player player;
    AskAboutAChest(player);
    player.Tap(player.PixelOf("reward2"));
    player.ComeTo("Quests");
    // Gives a tooltip that wrongly opens again the time to do so. Checked at once, the scenery
    // could still look right.
    player.Wait(0.5);
    EXPECT_EQ(player.Scenery(), "Quests") << "the same thing again only closes it";

    player.Tap("reward2");
    player.ComeTo("Tooltip");
    // One tap has to do two things here: close the tooltip and press Back. If it only closed the
    // tooltip, the player would stay at the quests and the hub would not come.
    player.Tap(player.PixelOf("Back"));
    player.ComeTo("Hub");
    EXPECT_EQ(player.Errors, "");
}

/// Touches it in the shop, beside its price.
void AskAboutGoods(Player& player, const char* goods)
{
    // The shop is shown directly, so these tests don't depend on the way that leads there.
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Shop"));
    player.ComeTo("Shop");
    player.Wait(0.5);
    // Names the icon by way of the goods it belongs to, as in "Silver Chest > Icon", because other
    // goods may have an icon too.
    player.Tap(std::string(goods) + " > Icon");
    player.ComeTo("Tooltip");
    player.Wait(0.3);
}

TEST(PlayTooltips, TellWhatAChestHoldsBeforeItIsBought)
{
    Player player;
    AskAboutGoods(player, "Silver Chest");
    EXPECT_TRUE(player.Sees("Coins and copies of a card."));
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayTooltips, ExplainWhatAStageAsksFor)
{
    StagePlayer player;
    player.Service<CastleService>().ShowStageInfo(StageNamed("28 Frozen Ford"));
    player.ComeTo("StageInfo");
    player.Tap("Damage asked");
    player.ComeTo("Tooltip");
    EXPECT_EQ(player.Errors, "");
}

// Steers the pointer to Back with the stick while the tooltip is open, then presses once. That
// press must both close the tooltip and lead to the hub, and must not spoil the press after it.
TEST(PlayTooltips, LeaveAGamepadsPressToTheButtonBelowAsWell)
{
    Player player;
    AskAboutAChest(player);
    eng::Gamepad pad;
    pad.isThere = true;
    // Hands over the pad's state and then lets time pass with it. The pad is captured by
    // reference, so a change to it counts from the next hold on.
    const auto hold = [&](double seconds) {
        eng::Input::current().setGamepad(pad);
        player.Wait(seconds);
    };
    // The pad is there for a moment with its stick at rest before the steering asks where the
    // pointer is.
    hold(0.1);
    // Computed anew at each call, since the pointer moves between the calls.
    const auto wayToBack = [&] { return player.PixelOf("Back") - eng::Input::current().position(); };
    // Ends within 20 pixels of the button or after 500 rounds of 0.02 seconds, which is 10 seconds
    // of play. The distance is above 20 whenever the body runs, so normalizing never meets a zero
    // vector.
    for (int frames = 0; frames < 500 && glm::length(wayToBack()) > 20; ++frames) {
        pad.leftStick = glm::normalize(wayToBack()) * 0.6f;
        hold(0.02);
    }
    // Replaces the whole state, which also puts the stick back to its default; otherwise the
    // pointer would drift on during the press.
    pad = {.isThere = true, .south = true};
    hold(0.2);
    pad.south = false;
    hold(0.2);
    player.ComeTo("Hub");
    // A second press, after a full release and on another scenery. It fails if the input still
    // ignores the button because of the press that closed the tooltip.
    pad.south = true;
    hold(0.2);
    EXPECT_TRUE(eng::Input::current().isPressed()) << "the next press counts again";
    EXPECT_EQ(player.Errors, "");
}

/// The first one that the screen links to.
void TapAWord(Player& player)
{
    // Needs a top screen with a link handler, a label on the same object and at least one link in
    // its text.
    const auto* links
        = player.Service<ISceneryService>().GetTopScreen()->object().below<KeywordLinkHandler>();
    const auto& text = *links->get<eng::Label>();
    // Takes the second letter of the link, a little inside its edge. A link of a single letter
    // would put the tap on the character behind it.
    const eng::LabelCharacter letter = text.characters().at(text.layout().links().front().firstCharacter + 1);
    const eng::Rect area = text.rectangle().area();
    // Letters are measured from the corner of the label's area. With the corner at (-200, -50) and
    // a letter from (40, 60) to (60, 90), its middle (50, 75) gives (-150, 25), which toWorld then
    // turns into the point to tap.
    const eng::Vec2 place = eng::Vec2(area.x, area.y) + (letter.low + letter.high) / 2.f;
    player.Tap(eng::Vec2(text.object().toWorld(eng::Vec3(place, 0))));
    player.Wait(0.5);
}

// Leaves the tooltip open above the unit's card, so that closing it should lead back to UnitCard
// and not to the list of cards.
void AskAboutAWord(Player& player)
{
    player.ComeTo("Hub");
    player.Tap("Cards");
    player.ComeTo("Cards");
    player.Tap("Weapons");
    player.Wait(0.5);
    player.Tap("Ballista");
    player.ComeTo("UnitCard");
    player.Wait(0.5);
    TapAWord(player);
    player.ComeTo("Tooltip");
    player.Wait(0.3);
}

TEST(PlayTooltips, ExplainWordsOfTheChosenCardOnly)
{
    StagePlayer player;
    // Has to come before Begin, so that the first choice holds a card with a linked word in its
    // text.
    player.OfferFirst({"Ricochet"});
    player.Begin();
    player.WaitUntil([&] { return player.IsChoosing(); }, "the choice");
    player.Wait(1);
    // The same word is tapped twice with different results: on a card not yet chosen the tap
    // chooses it, and on the chosen one it opens the tooltip.
    TapAWord(player);
    EXPECT_EQ(player.Scenery(), "CardChoice");
    EXPECT_TRUE(player.Sees("Details")) << "the tap chose the card";
    TapAWord(player);
    EXPECT_EQ(player.Scenery(), "Tooltip") << "and didn't take it";
    player.Tap(player.PixelOf("Take"));
    player.WaitUntil(
        [&] { return !player.IsChoosing(); }, "the card to be taken, by the tap that closed this");
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayLinks, LeadFromALetterToThePlaceThatItTellsOf)
{
    Player player;
    player.HasWon(14); // the arena is open
    player.ComeTo("ActUnlocked");
    player.Tap("Later");
    player.Wait(4); // with its news
    // Not waited for, so that the test can go on and tap within the letter while it is shown.
    eng::detach(player.Service<MessageCenterService>().ShowMessage(
        Named<MessageSettingId>("MessageCenter/Letters/Arena")));
    player.ComeTo("Letter");
    player.Wait(1);
    TapAWord(player);
    // Compares just the beginning of the name, because news of the arena may come before the arena
    // itself.
    player.WaitUntil([&] { return player.Scenery().starts_with("Arena"); }, "the arena, or its news");
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayTooltips, ExplainAWordWithinAText)
{
    Player player;
    AskAboutAWord(player);
    EXPECT_TRUE(player.Sees("Pierce"));
    player.Tap({540, 1800});
    player.ComeTo("UnitCard");
    // Time for a second closing to show itself, should the same tap also have closed the card.
    player.Wait(0.5);
    EXPECT_EQ(player.Scenery(), "UnitCard") << "only the upper one closes";
    player.Tap("Close");
    player.ComeTo("Cards");
    EXPECT_EQ(player.Errors, "");
}

// Tells whether the nearest list around the image hides that point. The first ScrollView on the
// way up decides and lists further out aren't asked; without one the answer is false.
bool IsScrolledAway(const eng::Image& image, eng::Vec2 middle)
{
    for (const eng::Object* part = image.object().parent(); part; part = part->parent())
        if (const auto* list = part->get<eng::ScrollView>()) {
            const eng::Rectangle& view = list->viewport();
            // The point is given in the world and the viewport's area in its own coordinates,
            // hence the conversion.
            return !view.area().contains(eng::Vec2(view.object().toLocal(eng::Vec3(middle, 0))));
        }
    return false;
}

/// The icons on the top screen that answer no touch, with nothing over or around them that does.
std::string SilentIcons(const Player& player)
{
    // Gathers one line for each silent icon, with its path and its sprite, so that a failed
    // comparison with "" names the culprits.
    std::string silent;
    std::vector<eng::Image*> images;
    player.Service<ISceneryService>().GetTopScreen()->object().below(images);
    for (const eng::Image* image : images) {
        const auto corners = image->rectangle().corners();
        // The middle between two opposite corners: (100, 200) and (160, 260) give (130, 230).
        const eng::Vec2 middle(corners[0] / 2.f + corners[2] / 2.f);
        const bool isPicture = image->rectangle().area().width > 140; // of what the screen is all about
        // What lies off the screen or is scrolled out of its list can't be touched now, so it
        // isn't held against the screen.
        if (isPicture || !image->sprite().text().starts_with("icons/")
            || !eng::Canvases::current().screen().contains(middle) || IsScrolledAway(*image, middle))
            continue;
        // Asks what a finger would really hit there, which may be something else than the icon.
        // From that element the search climbs to the first parent that handles clicks, so a button
        // around or over the icon counts as an answer.
        const eng::Graphic* hit = eng::Canvases::current().topmost(middle).element;
        const eng::Object* answers = hit ? &hit->object() : nullptr;
        while (answers && !answers->get<eng::PointerClickHandler>())
            answers = answers->parent();
        if (!answers)
            silent += eng::path(image) + " (" + image->sprite().text() + ")\n";
    }
    return silent;
}

TEST(PlayTooltips, LetABattleWait)
{
    StagePlayer player;
    player.Begin();
    player.Wait(1);
    player.Tap("Next card");
    player.ComeTo("Tooltip");
    EXPECT_TRUE(player.Sees("Every enemy that falls fills this. Once it is full, you pick a card."));
    // A count of whole seconds. The waits of 3 seconds are long enough to move it if the battle
    // runs, so an equal count means that it stood still.
    const int seconds = player.Run().GetGameDuration();
    player.Wait(3);
    EXPECT_EQ(player.Run().GetGameDuration(), seconds);
    player.Tap({540, 900});
    player.ComeTo("Battle");
    player.Wait(3);
    EXPECT_GT(player.Run().GetGameDuration(), seconds);
    EXPECT_EQ(player.Errors, "");
}

TEST(PlayTooltips, AnswerForEveryIcon)
{
    StagePlayer player;
    player.ComeTo("Hub");
    player.HasWon(4);
    // Comes to the scenery, lets it settle for a second and expects no silent icons. The name goes
    // into the message, as one test visits many sceneries.
    const auto expectAnswers = [&](const char* scenery) {
        player.ComeTo(scenery);
        player.Wait(1);
        EXPECT_EQ(SilentIcons(player), "") << scenery;
    };
    expectAnswers("Hub");
    player.Tap("Cards");
    expectAnswers("Cards");
    player.Tap("Archer");
    expectAnswers("UnitCard");
    player.Tap("Close");
    player.ComeTo("Cards");
    player.Tap("Armoury");
    expectAnswers("Character");
    player.Tap("Head");
    expectAnswers("Gear");
    player.Tap("Back");
    player.ComeTo("Character");
    player.Tap("Inventory");
    expectAnswers("Inventory");
    player.Tap("Close");
    player.ComeTo("Character");

    // These are shown directly instead of by taps.
    for (const char* scenery : {"Castle", "Energy", "Levels", "Bestiary", "Jeweler", "GemsOverview"}) {
        player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/" + std::string(scenery)));
        expectAnswers(scenery);
    }

    // Shortens the battle to its last wave, which comes after one second. The braces copy that
    // wave before the others are dropped.
    auto& waves = Change(player.Stage->SpawnPreset).Waves;
    waves = {waves.back()};
    waves.front().SpawnTime = 1;
    Change(player.Stage).RollBonusSetup.UnusedCountFromEnd = 0;
    player.Begin();
    player.WaitUntil(
        [&] {
            // The condition also plays: it takes a card whenever a choice is open, as otherwise
            // the battle could not reach its result.
            if (player.Scenery() == "CardChoice")
                player.ChooseCard();
            return player.Scenery() == "Win";
        },
        "the result", 600);
    player.Wait(4);
    expectAnswers("Win");
    EXPECT_EQ(player.Errors, "");
}

void DrawWord(const std::filesystem::path& file)
{
    Player player;
    AskAboutAWord(player);
    player.TakePicture(file);
}
void DrawChest(const std::filesystem::path& file)
{
    Player player;
    AskAboutAChest(player);
    player.TakePicture(file);
}

void DrawGoods(const std::filesystem::path& file)
{
    Player player;
    AskAboutGoods(player, "Golden Chest");
    player.TakePicture(file);
}

/// Three things, of which two have no counter, and one for which there was no room.
void DrawNotices(const std::filesystem::path& file)
{
    Player player;
    player.ComeTo("Hub");
    // Filled by hand and not claimed, so what is shown doesn't depend on the inventory.
    RewardInfo reward;
    reward.Rewards = {{Named<ItemSettingsID>("Items/Currencies/Coins"), 150},
        {Named<ItemSettingsID>("Items/Currencies/Stardust"), 12},
        {Named<ItemSettingsID>("Items/Scrolls/Head Scroll"), 2}};
    reward.LostRewards = {{Named<ItemSettingsID>("Items/Currencies/Energy"), 5}};
    player.Service<CurrencyFlyoverService>().Gain(reward, {540, 900, 0});
    player.Wait(0.5);
    player.TakePicture(file);
}

/// A reward with a new jewel and something for which there was no room.
void DrawMarks(const std::filesystem::path& file)
{
    Player player;
    player.ComeTo("Hub");
    // Claimed for real, unlike in DrawNotices, so the inventory makes the info that is shown. Only
    // the loss is added by hand afterwards.
    RewardInfo reward = player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Gems/Ruby"), 1, Named<RaritySettingId>("Gameplay/Rarities/Rare")},
            {Named<ItemSettingsID>("Items/Currencies/Coins"), 150},
            {Named<ItemSettingsID>("Items/Scrolls/Boots Scroll"), 2}});
    reward.LostRewards = {{Named<ItemSettingsID>("Items/Currencies/Energy"), 5}};
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Goods"), {reward});
    player.ComeTo("Goods");
    player.TakePicture(file);
}

/// With a device from the start: what lies behind the dialog is blurred.
void DrawDialog(const std::filesystem::path& file)
{
    Player player;
    player.ComeTo("Hub");
    player.Tap("Options");
    player.ComeTo("Options");
    player.TakePicture(file);
}
// Pairs the name of each picture with the function that draws it. Each function makes its own
// player, so none depends on another having run.
const pictures::Moments All{{"tooltip-chest", DrawChest}, {"tooltip-goods", DrawGoods},
    {"tooltip-word", DrawWord}, {"tooltip-notices", DrawNotices}, {"tooltip-marks", DrawMarks},
    {"tooltip-dialog", DrawDialog}};

} // namespace
} // namespace Corvane
