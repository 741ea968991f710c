/*
 * Plays the tutorials as a beginner would: wait for a text, read it, and press the element named
 * Target. NewPlayer holds these steps as methods, and they have to be called in the order in which
 * the game teaches, because each waits for its own text. Learner finishes all tutorials but one,
 * so that a test meets just that one, and Somebody and Delver go on from there to a certain page.
 * The tests cover the whole way, leaving and coming back, covered or vanished targets and hasty
 * taps. The Draw functions walk the same way and keep pictures of it.
 */
#include "Pictures.h"
#include "ads/privacy/ConsentForm.h"
#include "battle/run/StagePlayer.h"
#include "cards/ICardService.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageDataV2.h"
#include "castle/campaign/StageRewards.h"
#include "castle/hub/StoryActScrollView.h"
#include "castle/wall/WallSkinService.h"
#include "designer/Album.h"
#include "designer/Steward.h"
#include "engine/data/DescribedJson.h"
#include "engine/text/Texts.h"
#include "engine/ui/Group.h"
#include "engine/ui/Label.h"
#include "events/leagues/LeaguesUserData.h"
#include "framework/GameMessageChannels.h"
#include "framework/commands/CommandSetting.h"
#include "framework/commands/ICommandService.h"
#include "inventory/items/UnitInventory.h"
#include "quests/navigation/IQuestNavigationService.h"
#include "tutorial/TutorialDataModifier.h"
#include "tutorial/TutorialService.h"
#include "tutorial/TutorialSetting.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenElements.h"
#include "ui/screens/ScreenView.h"
#include "ui/widgets/GuiButton.h"
#include "userdata/CommonData.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// Somebody who has never played, and does what he is shown.
struct NewPlayer : StagePlayer {
    // Asks for the tutorials explicitly, with NeedsTutorials. Size and language can be chosen
    // because the pictures are drawn for several screens.
    explicit NewPlayer(eng::Int2 size = Phone().Size, const char* language = "")
        : StagePlayer(Phone{.Size = size, .Language = language, .NeedsTutorials = true})
    {
    }
    // May stay empty, and Read checks that before calling it. Draw sets it to keep a picture at
    // each step.
    std::function<void()> Look; // at each thing that he is shown

    void Read(const char* term, double seconds = 1.5) // until it is typed, and seen
    {
        // Looks for the translated text, so the same steps work in each language. The untranslated
        // term names what was awaited.
        WaitUntil([&] { return Sees(eng::translate(term)); }, term);
        Wait(seconds);
        if (Look)
            Look();
    }
    // The usual step of a tutorial. Whoever must tap somewhere else, or look around before the
    // tap, calls Read instead.
    void Obey(const char* term)
    {
        Read(term);
        Tap("Target");
        Wait(0.5);
    }

    void GoToBattle()
    {
        Obey("TUTORIAL_BATTLE");
        WaitUntil([this] { return Scenery() == "Battle"; }, "the battle");
    }
    void LearnToAim()
    {
        Read("TUTORIAL_AIM", 2);
        // Checked after two seconds of reading: no choice of cards may open while the player is
        // still being taught to aim.
        EXPECT_FALSE(IsChoosing()) << "the cards leave time to try";
        WaitUntil(
            [this] {
                // Puts the finger down again at each look, until the hint has gone. LetGo has to
                // follow, or the finger would still be held during the next step.
                Hold({540, 1500});
                return !Sees(eng::translate("TUTORIAL_AIM"));
            },
            "that he has learnt it", 4);
        LetGo();
    }
    void PickTheFirstCard()
    {
        // The tap on the target only chooses the card, and "Take" then takes it. Look is called
        // once more in between, so that the pictures also show the chosen card.
        Obey("TUTORIAL_CARD");
        if (Look)
            Look();
        Tap("Take");
        WaitUntil([this] { return !IsChoosing(); }, "the end of the choice");
    }
    void ReadWhatTheGameKeeps()
    {
        ComeTo("PrivacyPolicy");
        Tap(eng::translate("PRIVACY_AGREE"));
        ComeTo("Hub");
    }
    void OpenTheFirstChests()
    {
        Obey("TUTORIAL_CHEST");
        TakeRewards();
        ComeTo("Hub");
    }
    void RaiseTheArcher()
    {
        // Leads to the cards, then to the hero, then to the upgrade. Afterwards the archer is at
        // level 2, as the tests check.
        Obey("TUTORIAL_CARDS");
        Obey("TUTORIAL_HERO");
        Obey("TUTORIAL_UPGRADE");
    }
    void TakeHerNewCard()
    {
        WaitUntil([&] { return Scenery() == "CardUnlocked"; }, "the archer's new card");
        Wait(1);
        Tap("Go on");
        Wait(1);
        Tap("Close");
        Wait(1);
    }
    void RaiseTheWall()
    {
        // The second stage has to be won first, since that makes the wall's tutorial due.
        ComeHomeAfter("02 Old Mill");
        Obey("TUTORIAL_WALL");
        Obey("TUTORIAL_WALL_WAY");
        Obey("TUTORIAL_WALL_UPGRADE");
        // Goes back page by page, the wall before the castle that lies behind it. Answer passes
        // over a page that isn't shown.
        for (const char* page : {"Wall", "Castle"})
            Answer(page, "Back");
    }
    void ComeHomeAfter(const char* stage)
    {
        // Stands in for a battle: its start is announced and its result is written down, but
        // nothing is fought.
        Messages::Publish(GameMessageChannels::GAMEPLAY_START);
        Service<CastleService>().UpdateStageData(StageNamed(stage), 1, 60, StageDifficulty::Common);
        Wait(1);
        // Must be asked before the tabs are tapped, because a tutorial that is already there would
        // get those taps.
        if (Sees("Target"))
            return; // what has waited for its turn comes at once
        // Leaves home and comes back, so that the hub is entered anew and looks for what is due.
        for (const char* way : {"Tabs > Cards", "Tabs > Home"}) {
            Tap(way);
            Wait(1);
        }
    }
    /// One new thing each time that the player comes home.
    void MeetTheRest()
    {
        // A stage and the text that is awaited once it is won, in the order of play. Stage 10 has
        // no tutorial here but news that can be put off, so its term is the label of that button.
        const std::pair<const char*, const char*> news[]
            = {{"03 Sunflower Road", "TUTORIAL_QUESTS"}, {"04 Haystack Hill", "TUTORIAL_BESTIARY"},
                {"05 Scarecrow Row", "TUTORIAL_CASTLE"}, {"06 Sheep Meadow", "TUTORIAL_AWARDS"},
                {"07 Red Roofs", "TUTORIAL_MINE"}, {"08 Market Road", "TUTORIAL_GAMES"},
                {"09 Watchfire Hill", "TUTORIAL_EVENTS"}, {"10 Raiders Camp", "ACT_LATER"},
                {"11 Forest Gate", "TUTORIAL_PASS"}, {"12 Mushroom Wood", "TUTORIAL_ARENA"},
                {"13 Log Camp", "TUTORIAL_TEMPLE"}, {"14 Hollow Forest", "TUTORIAL_DUNGEON"},
                {"16 Charcoal Fires", "TUTORIAL_TAVERN"}, {"17 Fairy Ring", "TUTORIAL_EMPIRE"}};
        for (const auto& [stage, term] : news) {
            ComeHomeAfter(stage);
            // Does nothing unless the question is really there, so it can stand in each round.
            Answer("Consent", "Younger"); // where nothing else is new
            Read(term);
            // Tutorials have a target. Where there is none, as after "10 Raiders Camp", the button
            // that puts the news off is pressed instead.
            Tap(Sees("Target") ? "Target" : eng::translate("ACT_LATER"));
            Wait(1);
            // Finds the way home from whatever page the tap led to. Each round asks for the
            // scenery again and presses the first of Close, Back and the home tab that it can, so
            // several pages on top of each other are left one by one.
            while (Scenery() != "Hub")
                Answer(Scenery().c_str(), Sees("Close") ? "Close" : Sees("Back") ? "Back" : "Tabs > Home");
        }
    }
    /// Somewhere on the way.
    void Answer(const char* scenery, const char* tap)
    {
        // Returns without a tap when another scenery is shown, which lets callers name pages that
        // may or may not come.
        if (Scenery() != scenery)
            return;
        ComeTo(scenery);
        Tap(tap);
        Wait(1);
    }
    int LevelOfTheArcher() const
    {
        const auto archer = Named<UnitSettingId>("Items/Units/Archer");
        return Service<ICardService>().GetCard(archer)->GetLevel();
    }
};

TEST(Tutorial, LeadsANewPlayerIntoTheFirstStageAndToAStrongerHero)
{
    // One player takes the whole way, because each step builds on what the former ones unlocked.
    // Draw repeats the same order without the checks, so a step added here is needed there too.
    NewPlayer player;
    player.GoToBattle();
    player.LearnToAim();
    player.PickTheFirstCard();
    player.FightOn();
    bool hasGoneOn = false;
    player.WaitUntil(
        [&] {
            const ScreenView* screen = player.Service<ISceneryService>().GetTopScreen();
            // On the way from the battle to the hub there may be no top screen, or one without the
            // list of stages, so both are checked before the position is read.
            const auto* stages = screen ? screen->object().below<StoryActScrollView>() : nullptr;
            // Remembers it if the list was past 0.5 at any look, even if it came back later;
            // checking at the end alone would miss that.
            hasGoneOn |= stages && stages->position() > 0.5f;
            return player.Sees(eng::translate("TUTORIAL_CHEST"));
        },
        "the chests");
    EXPECT_FALSE(hasGoneOn) << "the stage stays that has them";
    player.OpenTheFirstChests();
    EXPECT_TRUE(player.Sees("Stage 2")) << "what comes next";
    player.RaiseTheArcher();
    EXPECT_EQ(player.LevelOfTheArcher(), 2);
    player.TakeHerNewCard();
    player.Tap("Tabs > Home");
    player.ReadWhatTheGameKeeps();
    player.RaiseTheWall();
    EXPECT_EQ(player.Service<WallSkinService>().GetWallLevel(), 2);
    player.MeetTheRest();
    EXPECT_EQ(player.Scenery(), "Hub");
    EXPECT_FALSE(player.Sees("Target"));
    // Closed before the errors are read, so that trouble while closing counts too.
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(Tutorial, LeavesTheFirstBattleToThePlayer)
{
    NewPlayer player;
    player.Read("TUTORIAL_BATTLE");
    // Level 1 counts as announced, and the experience then lifts the player above it. So news of a
    // new level is waiting when the game opens again, and it must not push itself into the first
    // battle.
    player.Context().UserData<CommonData>().SetLevelAsAnnounced(1);
    player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Currencies/Experience"), 5000}});
    player.CloseGame();
    player.OpenGame();
    player.GoToBattle();
    player.Wait(2);
    EXPECT_EQ(player.Scenery(), "Battle") << "his new level can wait";
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(Tutorial, GoesOnWhereThePlayerLeft)
{
    NewPlayer player;
    // Closes the game and opens it again with the same player. What follows shows which steps were
    // remembered.
    const auto leaveAndComeBack = [&] {
        player.Wait(1);
        player.CloseGame();
        player.OpenGame();
    };
    player.GoToBattle();
    // Left in the middle of the battle. The hint for the battle is done by then, so the button is
    // pressed without it, while aiming is still taught.
    leaveAndComeBack();
    player.ComeTo("Hub");
    player.Tap("Battle"); // he knows that now
    player.LearnToAim();
    player.PickTheFirstCard();
    player.FightOn();
    player.Read("TUTORIAL_CHEST");
    // Left after reading but before the tap, so the hint for the chests has to come a second time.
    leaveAndComeBack();
    player.OpenTheFirstChests();
    player.Obey("TUTORIAL_CARDS");
    player.Obey("TUTORIAL_HERO");
    // Left between two steps of the same lesson. It goes on with the upgrade and doesn't start
    // again at the cards.
    leaveAndComeBack();
    player.Obey("TUTORIAL_UPGRADE");
    EXPECT_EQ(player.LevelOfTheArcher(), 2);
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(Tutorial, LetsThePlayerGoWhenItsTargetVanishes)
{
    NewPlayer player;
    player.Read("TUTORIAL_BATTLE");
    const auto& input = player.Service<IInputBlockingService>();
    EXPECT_TRUE(input.IsInputBlocked());
    eng::Object& button = GetButton(player.Service<ISceneryService>(), "Battle").object();
    // Takes the target away while the hint points at it. The block on the input has to end as
    // well, or the player would be stuck.
    button.setActive(false);
    player.Wait(0.5);
    EXPECT_FALSE(player.Sees("Target"));
    EXPECT_FALSE(input.IsBackBlocked());
    // Here an error is expected: the vanished target has to be reported. So this test can't ask
    // for empty errors at its end.
    EXPECT_NE(player.Errors.find("has gone"), std::string::npos) << player.Errors;

    button.setActive(true);
    // Opening and closing another screen brings the hub back to the top, which gives the tutorial
    // its next chance.
    player.Tap("Options");
    player.Wait(1);
    player.Tap("Close");
    player.GoToBattle(); // it tries again
}

TEST(Tutorial, ChangesElementsByTheirNames)
{
    Player player;
    player.ComeTo("Hub");
    player.Tap("Cards");
    player.ComeTo("Cards");
    // Builds a modifier from JSON and waits until it is done. The text begins with the type in
    // quotes: "HideButton", "m_Button": "Archer" becomes an object whose $type is HideButton and
    // whose m_Button is Archer.
    const auto process = [&](const std::string& json) {
        const auto modifier
            = eng::makeFromJson<TutorialDataModifier>(eng::Json::parse("{\"$type\": " + json + "}"));
        player.WaitFor(modifier->Process(player.Service<IContextProvider>()));
    };
    const auto& sceneries = player.Service<ISceneryService>();
    eng::Object& archer = GetElement(sceneries, "Archer");
    process(R"("HideButton", "m_Button": "Archer")");
    EXPECT_EQ(archer.get<eng::Group>()->alpha(), 0);
    // Has to follow the hiding: it shows that the animation makes the element visible again and
    // ends at its normal size.
    process(R"("DoPunchInAnimation", "m_Button": "Archer")");
    EXPECT_EQ(archer.get<eng::Group>()->alpha(), 1);
    EXPECT_EQ(archer.localScale(), eng::Vec3(1));

    // Fetched by the path of the picture, while the modifier is given just "Archer". Both have to
    // end at the same button.
    const GuiButton& button = GetButton(sceneries, "Archer/Picture");
    // "Archer" stands before the unknown name on purpose. If the buttons were changed while the
    // names are still being looked up, the archer's would already be off when the error is thrown.
    EXPECT_THROW(
        process(R"("SetButtonsModifier", "m_Interactable": false, "m_Buttons": ["Archer", "Nobody"])"),
        eng::Error);
    EXPECT_TRUE(button.isInteractable()) << "all or none";
    process(R"("SetButtonsModifier", "m_Interactable": false, "m_Buttons": ["Archer"])");
    EXPECT_FALSE(button.isInteractable());
}

/// Somebody who has only one thing left to learn.
struct Learner : NewPlayer {
    explicit Learner(const char* tutorialLeft, eng::Int2 size = Phone().Size)
        : NewPlayer(size)
    {
        const auto left = Named<TutorialSettingId>(tutorialLeft);
        // Marks all other tutorials as finished, so that none of them gets in the way or blocks
        // the input.
        for (const TutorialSettingId& tutorial :
            SettingsManager::Get<TutorialCmdSettingCollection>()->GetAllSettingIds())
            if (tutorial != left)
                Service<TutorialService>().SetTutorialFinished(tutorial);
        ConsentForm::Keep({}); // no questions on the way
        ConsentForm::KeepGrown();
        Wait(1);
        // The game is opened anew, so it starts out with those tutorials finished. The constructor
        // ends at the hub, where the tests go on.
        CloseGame();
        OpenGame();
        ComeTo("Hub");
    }
};

TEST(Tutorial, PressesTheButtonThatItSpeaksOf)
{
    Learner player("Tutorials/Tutorials/Mine");
    // Seven wins, as TUTORIAL_MINE comes after the seventh stage in MeetTheRest too.
    player.HasWon(7);
    player.Read("TUTORIAL_MINE");
    player.Tap("Target");
    player.Wait(1);
    EXPECT_NE(player.Scenery(), "Hub");
    EXPECT_FALSE(player.Sees(eng::translate("TUTORIAL_MINE")));
    EXPECT_EQ(player.Errors, "");
}

TEST(Tutorial, TellsOfTheClockBeforeTheFirstHardBattle)
{
    Learner player("Tutorials/Tutorials/Hard Clock");
    player.HasWon(30);
    player.ComeTo("ActUnlocked");
    player.Tap("Later");
    player.Read("TUTORIAL_HARD");
    player.Tap("Target");
    player.ComeTo("Battle");
    // Shows that the tap on the target started the hard battle itself and not the common one.
    EXPECT_EQ(player.Run().GetMatchData()->StageDifficulty, StageDifficulty::Epic);
    EXPECT_EQ(player.Errors, "");
}

TEST(Tutorial, LeavesTheFirstFightInTheArenaToThePlayer)
{
    Learner player("Tutorials/Tutorials/Arena Page");
    player.HasWon(12);
    player.ComeTo("ActUnlocked");
    player.Tap("Later");
    player.ComeTo("Hub");
    const auto& leagues = player.Context().UserData<LeaguesUserData>();
    // Moves the clock an hour past the end of the league, so that news of the next season is due
    // when the player comes to the arena.
    player.Service<ITimeService>().SetServerTimeUtc(leagues.LeagueEndTime + eng::TimeSpan::ofHours(1));
    player.Wait(3);
    player.Tap("Events");
    player.Wait(1);
    player.Tap("Fight");
    player.Read("TUTORIAL_ARENA_PAGE");
    // Tapped as a place and not by name, because the tutorial lies over the page at that moment.
    player.Tap(player.PixelOf("Fight"));
    player.Wait(4);
    EXPECT_EQ(player.Scenery(), "ArenaLineUp");
    // The reference shows the present state, so this still being true means that the news was held
    // back for the first fight.
    EXPECT_TRUE(leagues.IsNewSeason) << "he hasn't heard of it";
    EXPECT_EQ(player.Errors, "");
}

TEST(Tutorial, TypesItsWordsAndTheFirstTapCompletesThem)
{
    // Typing takes about 0.33 seconds. At 0.05 the tap comes in the middle of it, and at 0.45
    // about 0.12 seconds after its end. Both times the first tap must leave the text standing and
    // only the second may close it.
    for (const double seconds : {0.05, 0.45}) { // in the midst of them, or just too late: they take a third
        Learner player("Tutorials/Tutorials/Mine");
        player.HasWon(7, 0);
        player.Read("TUTORIAL_MINE", seconds);
        player.Tap("Target");
        player.Wait(0.5);
        EXPECT_TRUE(player.Sees(eng::translate("TUTORIAL_MINE"))) << "now it can be read";
        player.Tap("Target");
        player.Wait(0.5);
        EXPECT_FALSE(player.Sees(eng::translate("TUTORIAL_MINE")));
    }
}

TEST(Tutorial, HidesNothingForTheSecondHalfOfADoubleTap)
{
    Learner player("Tutorials/Tutorials/Mine");
    player.HasWon(7);
    player.Read("TUTORIAL_MINE");
    // Looked up once, before the taps, so both land on the same spot whatever is shown by then.
    const eng::Vec2 battle = player.PixelOf("Battle"); // where the thumb rests
    for (int tap = 0; tap < 2; ++tap) {
        player.Tap(battle);
        // Short enough for a double tap. The first half closes the hint, and the second half must
        // not reach the button below and start a battle.
        player.Wait(0.15);
    }
    player.Wait(2);
    EXPECT_FALSE(player.Sees(eng::translate("TUTORIAL_MINE")));
    EXPECT_NE(player.Scenery(), "Battle");
    EXPECT_EQ(player.Errors, "");
}

TEST(Tutorial, WaitsUntilALoserHasSeenWhatHelps)
{
    Learner player("Tutorials/Tutorials/Mine");
    player.Begin();
    player.HurtWall(2);
    player.ComeTo("Lose");
    player.Wait(2);
    // Makes the mine's tutorial due while the lost battle is still on the screen. The player
    // follows the advice to improve first, and the hint has to wait until he is home.
    player.Service<CastleService>().UpdateStageData(
        StageNamed("07 Red Roofs"), 1, 60, StageDifficulty::Common);
    player.Tap("Improve");
    player.ComeTo("Cards");
    player.Wait(0.5);
    player.Tap("Tabs > Home");
    player.Read("TUTORIAL_MINE");
    EXPECT_EQ(player.Errors, "");
}

TEST(Tutorial, DoesNotLookForChestsThatAreOpen)
{
    Learner player("Tutorials/Tutorials/First Chest");
    const auto first = Named<StageSettingId>("Gameplay/Castles/Stages/01 Wheat Fields");
    player.Service<CastleService>().UpdateStageData(first, 1, 60, StageDifficulty::Common);
    // With all chests of the stage taken, the tutorial that points at them has nothing left to
    // show.
    for (const StageClearRewardType chest : AllChests)
        player.Service<StageRewards>().MarkCollected(first, chest);
    player.HasWon(0);
    EXPECT_FALSE(player.Service<IInputBlockingService>().IsInputBlocked());
    // Long enough for a tutorial that searches in vain to report it in the errors.
    player.Wait(4);
    EXPECT_EQ(player.Errors, "");
}

TEST(Tutorial, ComesAgainIfAScreenCoversItsBeginning)
{
    Learner player("Tutorials/Tutorials/First Chest");
    auto& sceneries = player.Service<ISceneryService>();
    const auto options = Named<ScenerySettingId>("Sceneries/Options");
    const auto first = Named<StageSettingId>("Gameplay/Castles/Stages/01 Wheat Fields");
    player.Service<CastleService>().UpdateStageData(first, 1, 60, StageDifficulty::Common);
    // Runs the hub's show event again without leaving the hub. The stage was won just before, so
    // the tutorial finds its condition met.
    player.Service<ICommandService>().ProcessShowEventAgain(sceneries.GetTopScenery());
    const auto& input = player.Service<IInputBlockingService>();
    // The blocked input is the first sign of the tutorial, before its text is there. The options
    // are opened at that moment, to cover it at its very beginning.
    player.WaitUntil([&] { return input.IsInputBlocked(); }, "the tutorial");
    sceneries.Show(options);
    player.Wait(5);
    // The covered tutorial has to give up and free the input. Otherwise the player could not even
    // close the options.
    EXPECT_FALSE(input.IsInputBlocked());
    // Waits until the options are really closed, as the hint can only come again on a free hub.
    player.WaitFor(sceneries.Close(options));
    player.Read("TUTORIAL_CHEST");
    EXPECT_EQ(player.Errors, "");
}

TEST(Tutorial, LeavesTheWallToWhoSavesHisCoins)
{
    Learner player("Tutorials/Tutorials/Stronger Wall");
    player.HasWon(2);
    player.Obey("TUTORIAL_WALL");
    player.Obey("TUTORIAL_WALL_WAY");
    player.Read("TUTORIAL_WALL_UPGRADE");
    // A tap beside the target. It ends the tutorial without buying anything, so the wall stays at
    // level 1.
    player.Tap(eng::Vec2(540, 700));
    player.Wait(1);
    EXPECT_EQ(player.Service<WallSkinService>().GetWallLevel(), 1);
    player.Tap("Back");
    player.ComeTo("Castle");
    player.Tap("Back");
    // Wins the same stage once more, the occasion on which the hint would come. A player who
    // passed it over isn't asked again.
    player.ComeHomeAfter("02 Old Mill");
    EXPECT_FALSE(player.Sees("Target"));
    EXPECT_EQ(player.Errors, "");
}

TEST(Tutorial, LeadsToAStrongerWeapon)
{
    Learner player("Tutorials/Tutorials/Better Weapon"); // who has all of them
    const auto& cards = player.Service<ICardService>();
    // Keeps the name before the weapon is put to use, because after that there is no better weapon
    // to ask for.
    const std::string stronger = cards.GetBetterWeapon()->GetItemName();
    player.HasWon(2);
    player.Obey("TUTORIAL_WEAPON");
    player.ComeTo("Cards");
    player.Wait(1);
    player.Tap(stronger);
    player.ComeTo("UnitCard");
    player.Wait(1);
    player.Tap("Use");
    player.Wait(0.5);
    EXPECT_TRUE(cards.GetBetterWeapon().IsEmpty());
    EXPECT_EQ(player.Errors, "");
}

TEST(Tutorial, SpeaksOfScrollsOnceNothingElseIsWorthMore)
{
    Learner player("Tutorials/Tutorials/Better Gear");
    auto& inventory = player.Service<IInventoryController>();
    const auto coins = Named<ItemSettingsID>("Items/Currencies/Coins");
    // With so many coins there are better things to buy than gear, so the hint has to stay away
    // although the scroll is there.
    inventory.ClaimReward({{Named<ItemSettingsID>("Items/Scrolls/Gloves Scroll"), 1}, {coins, 100'000}});
    player.HasWon(3);
    player.Wait(4);
    EXPECT_FALSE(player.Sees(eng::translate("TUTORIAL_GEAR"))) << "the wall gives more for his coins";
    const Steward steward(player.Context());
    steward.TakeBetterWeapon();
    for (const Means means : {Means::Wall, Means::Weapon, Means::Heroes, Means::Traps})
        for (const Steward::Purchase& buy : steward.Upgrades(means))
            while (buy()) { }
    player.Wait(1);
    // The upgrades may have unlocked cards, whose screens are closed one after the other. Answer
    // leaves other sceneries alone.
    while (player.Scenery() != "Hub")
        player.Answer("CardUnlocked", "Go on");
    constexpr int PriceOfGloves = 102;
    // Sets the coins to an exact amount: claiming only adds, so what is left is taken away first.
    // The player then has the price of the gloves and not a coin more.
    inventory.Consume(ItemList{{coins, inventory.GetItemsCountByID(coins)}});
    inventory.ClaimReward({{coins, PriceOfGloves}});
    player.ComeHomeAfter("04 Haystack Hill");
    player.Read("TUTORIAL_GEAR");
    EXPECT_EQ(player.Errors, "");
}

TEST(Tutorial, SpeaksBeforeThePlayerCanUseThePage)
{
    // Once after the very first win, and once after the third stage, where the first two are
    // written down as won and only the last is fought.
    for (const bool isFirstWin : {true, false}) {
        Learner player(isFirstWin ? "Tutorials/Tutorials/First Chest" : "Tutorials/Tutorials/Better Weapon");
        if (!isFirstWin) {
            for (const char* stage : {"01 Wheat Fields", "02 Old Mill"})
                player.Service<CastleService>().UpdateStageData(
                    StageNamed(stage), 1, 60, StageDifficulty::Common);
            player.Stage = StageNamed("03 Sunflower Road");
        }
        player.Begin();
        player.FightOn();
        const auto& input = player.Service<IInputBlockingService>();
        bool wasFree = false;
        player.WaitUntil(
            [&] {
                // Asked at each look from the end of the battle until the hint is there. A single
                // look with free input is remembered and fails the test, since a tap in that gap
                // would press something on the page.
                wasFree |= !input.IsInputBlocked();
                return player.Sees("Pointer");
            },
            "the hint");
        EXPECT_FALSE(wasFree) << "a tap would have met the hint";
        EXPECT_EQ(player.Errors, "");
    }
}

/// Has just won, and may choose who he is. The game leads nobody there by itself: designers can switch it on.
struct Somebody : Learner {
    explicit Somebody(const char* tutorialLeft)
        : Learner(tutorialLeft)
    {
        // The experience brings a new level, and with it news that has to be closed on the way
        // home.
        Service<IInventoryController>().ClaimReward(
            {{Named<ItemSettingsID>("Items/Currencies/Experience"), 5000}});
        Context().UserData<CommonData>().MatchFinished(true);
        ComeHomeAfter("01 Wheat Fields");
        // Goes back until the hub is reached. The page where he chooses who he is must not be
        // among what is closed, because nothing should have opened it so far.
        while (Scenery() != "Hub") {
            EXPECT_NE(Scenery(), "Profile") << "after a battle he comes home";
            Service<ISceneryService>().TryRequestBack();
            Wait(1);
        }
        // Checks the same for a fresh start: after four seconds the player is still at the hub.
        CloseGame();
        OpenGame();
        WaitForFirstScenery();
        Wait(4);
        EXPECT_EQ(Scenery(), "Hub") << "he hasn't asked for anything else";
        const auto whoAreYou = Named<SettingsID<CommandSetting>>("Commands/Commands/Who Are You");
        // Starts the command by hand with the first of its own start-up events, as if that event
        // had happened.
        Service<ICommandService>().ProcessCommand(
            whoAreYou->CreateEventCommand(), whoAreYou->m_StartUpCmdSetup.Events.front());
        Wait(1);
    }
};

TEST(Tutorial, LeadsNobodyToAPageWithoutAWord)
{
    // The tutorial left is another one, so the one for the profile page counts as finished and the
    // command has nothing to say there. The page must then stay closed.
    Somebody player("Tutorials/Tutorials/Mine");
    EXPECT_EQ(player.Scenery(), "Hub");
}

TEST(Tutorial, SpeaksOnAPageThatOpensByItself)
{
    Somebody player("Tutorials/Tutorials/Profile Page");
    player.ComeTo("Profile");
    player.Read("TUTORIAL_PROFILE_PAGE");
    eng::Object& page = player.Service<ISceneryService>().GetTopScreen()->object();
    // Finds the label anew at each call, so the names before and after the tap can be compared.
    const auto chosen = [&] { return FindElement(page, "Chosen one/Name")->get<eng::Label>()->text(); };
    const std::string before = chosen();
    std::vector<GuiButton*> tiles;
    FindElement(page, "List")->below(tiles);
    const auto hidden = std::ranges::find_if(tiles, [](const GuiButton* tile) {
        // Heights count from the lower edge of the screen, so this picks a tile within 50 of it,
        // where the hint's panel doesn't cover it.
        return std::abs(tile->object().position().y) < 50; // at the lower edge, below the panel
    });
    // Stops the test here if there is no such tile, because the next line reads from the iterator.
    ASSERT_NE(hidden, tiles.end());
    // A little above the tile's own position, away from the edge. The tap closes the hint but must
    // not choose that tile.
    player.Tap(eng::Vec2((*hidden)->object().position()) + eng::Vec2(0, 60));
    player.Wait(1);
    EXPECT_FALSE(player.Sees(eng::translate("TUTORIAL_PROFILE_PAGE")));
    EXPECT_EQ(chosen(), before);
    player.Service<ISceneryService>().TryRequestBack();
    player.Wait(2);
    EXPECT_TRUE(player.Context().UserData<CommonData>().GetCharacterStatus()) << "it opens only once";
    EXPECT_EQ(player.Errors, "");
}

TEST(Tutorial, SpeaksOfAPageBeforeAFingerShowsWhatToPressThere)
{
    Learner player("Tutorials/Tutorials/Profile Page");
    player.ComeTo("Hub");
    // The way of a quest that asks for a name. It brings a pointer to the button to press, and the
    // page's own tutorial has to come before it.
    player.Service<IQuestNavigationService>().Navigate(
        Named<QuestNavigationSettingId>("Quests/Navigation/Name"));
    player.Read("TUTORIAL_PROFILE_PAGE");
    EXPECT_FALSE(player.Sees("Pointer"));
    player.Tap("Target");
    player.Wait(1);
    // The pointer was held back and not dropped: it appears once the hint is closed.
    EXPECT_TRUE(player.Sees("Pointer"));
    player.Tap("Edit");
    player.Wait(0.5);
    EXPECT_TRUE(player.Sees("Name field"));
}

/// Somebody who comes to the first dungeon.
struct Delver : Learner {
    explicit Delver(eng::Int2 size = Phone().Size, const char* language = "en")
        : Learner("Tutorials/Tutorials/Dungeon Page", size)
    {
        // A fixed time, so that what the events offer doesn't depend on the day on which the test
        // runs.
        Service<ITimeService>().SetServerTimeUtc({2027, 1, 7, 15, 20}); // a Thursday
        HasWon(14);
        ComeTo("ActUnlocked");
        Tap("Later");
        ComeTo("Hub");
        // Set before the dungeon's title is translated, so that the tap looks for the title as it
        // is now shown.
        eng::Texts::current().setLanguage(language);
        Tap("Events");
        Wait(1);
        Tap(eng::translate("DUNGEON_TITLE"));
        WaitUntil([this] { return Sees("Three floors"); }, "the film");
        Wait(1.2);
    }
};

TEST(Tutorial, PlaysAFilmThatWaitsForThePlayer)
{
    Delver player;
    // A scene offers to go on only when it has played, or when it was skipped to its end. This one
    // is still playing.
    EXPECT_FALSE(player.Sees("Go on"));
    player.Tap("Skip");
    player.Wait(0.3);
    player.Tap("Go on");
    player.Wait(1);
    EXPECT_FALSE(player.Sees("Go on"));
    // Together with the second before, the scene has had 4 seconds, and now it offers to go on by
    // itself.
    player.Wait(3);
    player.Tap("Go on");
    const eng::Vec2 enter = player.PixelOf("Enter"); // the film hides it
    // Five taps, 0.15 seconds apart, on the place of the Enter button. They may skip the rest of
    // the film, but none may go through and enter the dungeon, so the scenery has to stay the
    // same.
    for (int taps = 0; taps < 5; ++taps) { // an eager finger skips the rest
        player.Wait(0.15);
        player.Tap(enter);
    }
    player.Wait(2);
    EXPECT_FALSE(player.Sees("Three floors"));
    EXPECT_EQ(player.Scenery(), "Dungeon");
    EXPECT_TRUE(player.Service<TutorialService>().IsTutorialFinished(
        Named<TutorialSettingId>("Tutorials/Tutorials/Dungeon Page")));
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

template <int Width, int Height> void DrawFilm(const std::filesystem::path& file)
{
    // The width decides the language: English on the phone of 1080, German on the tablet.
    Delver player({Width, Height}, Width == 1080 ? "en" : "de");
    Album album({Width, Height}, 2);
    // Delver has already waited 1.2 seconds at the film, so the first scene is kept at about 1.2
    // and 2.7 seconds. After "Go on" the next one is kept at about 0.7 and 3.9.
    album.KeepSmall();
    player.Wait(1.5);
    album.KeepSmall();
    player.Tap("Go on");
    player.Wait(0.7);
    album.KeepSmall();
    player.Wait(3.2);
    album.KeepSmall();
    album.SaveSheet(file, 4);
}

template <int Width, int Height> void Draw(const std::filesystem::path& file)
{
    // Only 1080 by 1920 is drawn in English. The slim phone has the same width, so its height has
    // to be compared too.
    NewPlayer player({Width, Height}, Height == 1920 && Width == 1080 ? "en" : "de");
    Album album({Width, Height}, 2);
    // From here on each Read adds a picture. The album is held by reference and is destroyed
    // before the player, so Look must not be called while the player is being destroyed.
    player.Look = [&] { album.KeepSmall(); };
    player.GoToBattle();
    player.LearnToAim();
    player.PickTheFirstCard();
    player.FightOn();
    player.OpenTheFirstChests();
    player.RaiseTheArcher();
    player.TakeHerNewCard();
    player.Tap("Tabs > Home");
    player.ReadWhatTheGameKeeps();
    player.RaiseTheWall();
    player.MeetTheRest();
    album.SaveSheet(file, 6);
}

void DrawAimedShots(const std::filesystem::path& file)
{
    Learner player("Tutorials/Tutorials/Aim Harder");
    player.HasWon(2);
    player.Tap("Battle");
    player.Read("TUTORIAL_AIM_HARDER", 3);
    player.TakePicture(file);
}

// Pairs each name with its drawing. The sizes are template arguments because the table takes plain
// functions that get nothing but the file.
const pictures::Register All{{"tutorial", Draw<1080, 1920>}, {"tutorial-aimed-shots", DrawAimedShots},
    {"tutorial-slim", Draw<1080, 2520>}, {"tutorial-tablet", Draw<1536, 1920>},
    {"tutorial-film", DrawFilm<1080, 1920>}, {"tutorial-film-tablet", DrawFilm<1536, 1920>}};

} // namespace
} // namespace Corvane
