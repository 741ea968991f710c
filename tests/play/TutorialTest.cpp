#include "Pictures.h"
#include "battle/run/StagePlayer.h"
#include "cards/ICardService.h"
#include "castle/campaign/CastleService.h"
#include "engine/text/Texts.h"
#include "inventory/items/UnitInventory.h"
#include "play/Album.h"
#include "tutorial/TutorialService.h"
#include "ui/sceneries/IInputBlockingService.h"

namespace Corvane {
namespace {

/// Somebody who has never played, and does what he is shown.
struct NewPlayer : StagePlayer {
    explicit NewPlayer(eng::Int2 size = Phone().Size)
        : StagePlayer(Phone{.Size = size, .NeedsTutorials = true})
    {
    }
    std::function<void()> Look; // at each thing that he is shown

    void Read(const char* term)
    {
        WaitUntil([&] { return Sees(eng::translate(term)); }, term);
        Wait(0.5);
        if (Look)
            Look();
    }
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
        WaitUntil([this] { return Sees(eng::translate("TUTORIAL_AIM")); }, "the battle");
        Wait(6.2); // for the enemies
        Read("TUTORIAL_AIM");
        WaitUntil(
            [this] {
                Hold({540, 1500});
                return !Sees(eng::translate("TUTORIAL_AIM"));
            },
            "the first kill", 10);
        LetGo();
    }
    void PickTheFirstCard()
    {
        Obey("TUTORIAL_CARD");
        if (Look)
            Look();
        Tap("Target"); // takes it
        WaitUntil([this] { return !IsChoosing(); }, "the end of the choice");
    }
    void Fight()
    {
        WaitUntil(
            [this] {
                AnswerScreens();
                return Scenery() == "Hub";
            },
            "the end of the battle", 600);
    }
    void OpenTheFirstChest()
    {
        Obey("TUTORIAL_CHEST");
        Obey("TUTORIAL_OPEN");
        WaitUntil([this] { return Scenery() == "Reward"; }, "the chest");
        Wait(2);
        Tap("Go on");
    }
    void RaiseTheArcher()
    {
        Obey("TUTORIAL_CARDS");
        Obey("TUTORIAL_HERO");
        Obey("TUTORIAL_UPGRADE");
    }
    void ComeHomeAfter(const char* stage)
    {
        Service<CastleService>().UpdateStageData(StageNamed(stage), 1, 60, StageDifficulty::Common);
        for (const char* way : {"Cards", "Home"}) {
            Tap(way);
            Wait(1);
        }
    }
    void MeetTheQuests()
    {
        Service<CastleService>().UpdateStageData(StageNamed("02 Old Mill"), 1, 60, StageDifficulty::Common);
        WaitUntil([&] { return Scenery() == "CardUnlocked"; }, "the archer's new card");
        Wait(1);
        Tap("Go on");
        Wait(1);
        Tap("Close");
        Wait(1);
        Tap("Home");
        Obey("TUTORIAL_QUESTS");
        Wait(1);
    }
    void FindTheIncome()
    {
        ComeHomeAfter("03 Sunflower Road");
        Obey("TUTORIAL_CASTLE");
        WaitUntil([this] { return Scenery() == "Castle"; }, "the castle's page");
    }
    int LevelOfTheArcher() const
    {
        UnitSettingId archer;
        archer.setText("Items/Units/Archer");
        return Service<ICardService>().GetCard(archer)->GetLevel();
    }
};

TEST(Tutorial, LeadsANewPlayerIntoTheFirstStageAndToAStrongerHero)
{
    NewPlayer player;
    player.GoToBattle();
    player.LearnToAim();
    player.PickTheFirstCard();
    player.Fight();
    player.OpenTheFirstChest();
    player.RaiseTheArcher();
    EXPECT_EQ(player.LevelOfTheArcher(), 2);
    player.MeetTheQuests();
    EXPECT_EQ(player.Scenery(), "Hub");
    player.FindTheIncome();
    EXPECT_FALSE(player.Sees("Target"));
    player.CloseGame();
    EXPECT_EQ(player.Errors, "");
}

TEST(Tutorial, GoesOnWhereThePlayerLeft)
{
    NewPlayer player;
    const auto leaveAndComeBack = [&] {
        player.Wait(1);
        player.CloseGame();
        player.OpenGame();
    };
    player.GoToBattle();
    leaveAndComeBack();
    player.WaitUntil([&] { return player.Scenery() == "Hub"; }, "the hub");
    player.Wait(1);
    player.Tap("Battle"); // he knows that now
    player.LearnToAim();
    player.PickTheFirstCard();
    player.Fight();
    player.Obey("TUTORIAL_CHEST");
    leaveAndComeBack();
    player.Obey("TUTORIAL_OPEN");
    player.WaitUntil([&] { return player.Scenery() == "Reward"; }, "the chest");
    player.Wait(2);
    player.Tap("Go on");
    player.Obey("TUTORIAL_CARDS");
    player.Obey("TUTORIAL_HERO");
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
    TutorialItemGuidReference battle;
    battle.setText("Tutorials/TutorialGuids#Battle");
    eng::Object& button = player.Service<TutorialService>().Buttons.Get(battle).GetTransform().object();
    button.setActive(false);
    player.Wait(0.5);
    EXPECT_FALSE(player.Sees("Target"));
    EXPECT_FALSE(input.IsBackBlocked());
    EXPECT_NE(player.Errors.find("has gone"), std::string::npos) << player.Errors;

    button.setActive(true);
    player.Tap("Options");
    player.Wait(1);
    player.Tap("Close");
    player.GoToBattle(); // it tries again
}

template <int Width, int Height> void Draw(const std::filesystem::path& file)
{
    NewPlayer player({Width, Height});
    eng::Texts::current().setLanguage(Height == 1920 && Width == 1080 ? "en" : "de");
    Album album({Width, Height}, 2);
    player.Look = [&] { album.KeepSmall(); };
    player.GoToBattle();
    player.LearnToAim();
    player.PickTheFirstCard();
    player.Fight();
    player.OpenTheFirstChest();
    player.RaiseTheArcher();
    player.MeetTheQuests();
    player.FindTheIncome();
    album.SaveSheet(file, 6);
}

const pictures::Register All{{"tutorial", Draw<1080, 1920>}, {"tutorial-slim", Draw<1080, 2520>},
    {"tutorial-tablet", Draw<1536, 1920>}};

} // namespace
} // namespace Corvane
