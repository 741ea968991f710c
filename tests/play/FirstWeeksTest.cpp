/*
 * Lives through a newcomer's first two weeks with two visits a day, and checks that something
 * waits to be claimed, that new things come one at a time and that quests lead somewhere. A visit
 * sets the clock, clears whatever comes up, fights while there is energy and tidies up at the end.
 * Battles aren't played: their messages and rewards are sent as if they had been. Stages won and
 * buttons seen carry over from visit to visit, so visits have to come in the order of time. The
 * same player also draws the pages of the tutorial.
 */
#include "Pictures.h"
#include "battle/BattleMessages.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/run/BattleCombatTotals.h"
#include "battle/run/MatchData.h"
#include "castle/campaign/CampaignMessages.h"
#include "castle/campaign/CastleService.h"
#include "designer/Album.h"
#include "designer/Steward.h"
#include "engine/tasks/Time.h"
#include "engine/text/Texts.h"
#include "framework/GameMessageChannels.h"
#include "framework/commands/ICommandService.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "play/Player.h"
#include "quests/Deeds.h"
#include "quests/awards/AwardService.h"
#include "quests/navigation/IQuestNavigationService.h"
#include "quests/navigation/QuestNavigationSetting.h"
#include "quests/system/QuestSystemService.h"
#include "tutorial/TutorialUserData.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenElements.h"
#include "ui/screens/ScreenView.h"
#include "ui/widgets/GuiButton.h"
#include "userdata/time/ITimeService.h"

#include <set>

namespace Corvane {
namespace {

/// Somebody new who looks in every morning and evening, fights as long as the energy lasts, takes whatever
/// waits, and obeys. The battles themselves are won by word of mouth.
class Newcomer : public Player {
public:
    Newcomer()
        : Player(Phone{.NeedsTutorials = true, .Frame = 0.05})
    {
        // The lessons below can be marked only once the saved data is there, and that should
        // happen before the first scenery comes.
        WaitUntil([this] { return Context().UserData().Get<TutorialUserData>(); }, "what the game has saved");
        auto& lessons = *Context().UserData().Require<TutorialUserData>();
        // These lessons belong to battles, which this player doesn't really enter, so nothing
        // would ever finish them.
        for (const char* battle : {"First Battle", "Aiming", "First Card"})
            lessons.SetTutorialFinished(
                Named<TutorialSettingId>("Tutorials/Tutorials/" + std::string(battle)));
        WaitForFirstScenery();
        // Without the time of day, so that hours count from midnight: day 1 at 20 o'clock is 44
        // hours after this.
        m_Start = Service<ITimeService>().Now().date();
    }

    void Visit(int day, int hour)
    {
        Day = day;
        Service<ITimeService>().SetServerTimeUtc(
            m_Start + eng::TimeSpan::ofDays(day) + eng::TimeSpan::ofHours(hour));
        Wait(2.2); // services look about once a second
        ComeHome();
        const int cost = Service<CastleService>().GetStageCost(Next());
        // At most four fights in a visit, even if energy is left. Tries are counted only from ten
        // wins on, as the first condition then no longer holds; after that the third, sixth and
        // ninth try win.
        for (int fight = 0; Energy() >= cost && fight < 4; ++fight) {
            // From the second act on a stage takes some tries.
            Fight(Won < 10 || ++m_Tries % 3 == 0);
            ComeHome();
        }
        // Last, since the fights fill the quests that are counted and claimed here.
        Tidy();
    }

    // Won is also the index of the next stage. Day serves the messages of failed checks.
    int Day = 0, Won = 0;
    int Claimed = 0; // since the last visit began
    std::vector<std::string> AtOnce; // what was new together with something else

    bool HasAllOfToday() const
    {
        const auto today = Named<QuestSystemVendorSettingId>("Quests/Vendors/Today");
        // The big rewards count from 0, so this asks for the last one, which needs the most
        // quests.
        return Service<QuestSystemService>().GetVendor(today).IsBigRewardClaimed(today->Rewards.size() - 1);
    }

    /// No finger shows a button that can't be pressed yet.
    bool IsRefusedAtTheEndOf(const QuestNavigationSetting& way) const
    {
        eng::Object& screen = Service<ISceneryService>().GetTopScreen()->object();
        // One such target in the last step is enough. Elements that aren't found or aren't buttons
        // don't count.
        return std::ranges::any_of(way.m_Steps.back().m_Targets, [&](const std::string& target) {
            const eng::Object* element = FindElement(screen, target);
            const auto* button = element ? element->get<GuiButton>() : nullptr;
            return button && !button->isInteractable();
        });
    }

    /// Follows the way of each open quest.
    void FollowQuests()
    {
        ComeHome(); // heroes that have just risen show their new cards
        for (const char* vendor : {"Today", "This Week", "Chapter 1", "Chapter 2", "Chapter 3", "Chapter 4",
                 "Chapter 5", "Chapter 6", "Chapter 7", "Chapter 8"}) {
            const auto id = Named<QuestSystemVendorSettingId>("Quests/Vendors/" + std::string(vendor));
            // The ids are gathered first, because following a quest lets the game run on, and the
            // list of quests may change meanwhile.
            std::vector<QuestSettingsId> open;
            if (Service<QuestSystemService>().GetVendor(id).IsActive())
                for (const Quest* quest : Service<QuestSystemService>().GetVendor(id).GetQuests())
                    if (quest->Status() == QuestStatus::Ready && !quest->SettingsId()->Navigation.IsEmpty())
                        open.push_back(quest->SettingsId());
            for (const QuestSettingsId& quest : open) {
                Service<IQuestNavigationService>().Navigate(*quest);
                Wait(2); // pages fade in, some one after the other
                const bool pageSpeaksFirst = Service<ICommandService>().IsBusy();
                const bool tellsWhen = Sees("Opens in") || Sees("New tickets in");
                // Four good ends: the page has something to say first, it tells when it opens, a
                // finger points at something, or the button can't be pressed yet.
                EXPECT_TRUE(pageSpeaksFirst || tellsWhen || Sees("Pointer")
                    || IsRefusedAtTheEndOf(*quest->Navigation))
                    << "day " << Day << ", " << quest.ToString() << " leads to " << Scenery()
                    << " and nothing there";
                // Each way has to start from a quiet hub, or the page of one quest would be taken
                // for that of the next.
                ComeHome();
            }
        }
    }

    /// Looks at everything that comes up, until the hub is quiet.
    void ComeHome()
    {
        auto& sceneries = Service<ISceneryService>();
        // From the hub itself, a short trip to the cards makes the player come back to it, which
        // is when news shows up.
        if (Scenery() == "Hub")
            sceneries.Show(Named<ScenerySettingId>("Sceneries/Cards"));
        Wait(0.8);
        int news = 0, buttons = 0; // that weren't there before
        const double patience = eng::sinceStart() + 60;
        // Rest means three rounds of half a second in a row in which nothing had to be tapped or
        // left. Each tap starts the count anew.
        for (double quiet = 0; quiet < 1.5;) {
            Wait(0.5);
            // Pages that keep coming would hold the loop forever, so after 60 seconds it gives up
            // and names the place.
            if (eng::sinceStart() > patience)
                throw eng::Error(
                    eng::ErrorKind::TimeOut, "day " + std::to_string(Day) + ": no rest at " + Scenery());
            quiet += 0.5;
            if (!sceneries.IsTopSceneryReady())
                continue;
            // Asked before the scenery is, since a page with a lesson on it has to be answered
            // before it can be left.
            if (Sees("Target")) {
                // Only lessons with this heading count as news. Others are tapped away without
                // being counted.
                const bool isNews = Sees(eng::translate("TUTORIAL_NEW"));
                news += isNews;
                Wait(isNews ? 1 : 0); // until it is typed
                if (Scenery() == "Arena" || Sees(eng::translate("TUTORIAL_HARD")))
                    Tap({540, 960}); // it lights up a way to battle, from where nobody comes home
                else
                    Tap("Target");
                Wait(isNews ? 1.2 : 0); // its picture flies to its place
                quiet = 0;
            } else if (Scenery() != "Hub") {
                Leave();
                quiet = 0;
            }
        }
        // A button counts at its first sight only: insert reports false once it is known, and a
        // button that isn't seen isn't remembered.
        for (const char* button :
            {"Quests", "Bestiary", "Awards", "Pass", "Minigame > Bubble", "Tabs > Events"})
            if (Sees(button) && m_Known.insert(button).second)
                ++buttons;
        // Two lessons or two buttons at once are too much, but one of each is fine, as a lesson
        // may well speak of its new button.
        if (news > 1 || buttons > 1)
            AtOnce.push_back("day " + std::to_string(Day) + ", stage " + std::to_string(Won + 1));
    }

private:
    // The index stops at 29, so after 30 wins the last stage is fought again and again.
    StageSettingId Next() const
    {
        return Service<CastleService>().GetMainCastleId()->Stages.at(static_cast<size_t>(std::min(Won, 29)));
    }
    int Energy() const
    {
        return Service<IInventoryController>().GetItemsCountByID(
            SettingsManager::Get<ItemSettingsCollection>()->EnergyID);
    }

    // Sends what a battle would: energy spent, start, 60 enemies killed, cards chosen, rewards and
    // the end. Quests and awards see nothing else of it, so a new kind of quest may need its
    // message here. The caller has to make sure that the energy suffices.
    void Fight(bool winsNewStage)
    {
        const auto& items = *SettingsManager::Get<ItemSettingsCollection>();
        auto& inventory = Service<IInventoryController>();
        const StageSettingId stage = Next();
        inventory.Consume({{items.EnergyID, Service<CastleService>().GetStageCost(stage)}});
        Messages::Publish(GameMessageChannels::GAMEPLAY_START);
        const auto grunt = Named<EnemySettingId>("Enemies setting/Classes/Grunt");
        for (int i = 0; i < 60; ++i)
            Messages::Publish(BattleMessages::ENEMY_KILLED, grunt, i, i % 2 == 0);
        Messages::Publish(DEED_DONE, Deed{DeedKind::CardChosen, {}, 6});
        // Grows with the stages won: after 5 of them a fight brings 110 coins and 30 experience.
        inventory.ClaimReward({{items.CoinID, 60 + 10 * Won}, {items.ExperienceID, 20 + 2 * Won}});
        MatchData match;
        match.StageId = stage;
        Messages::Publish(BattleMessages::GameplayBattleCompleted, match, true, BattleCombatTotals{});
        if (!winsNewStage) // but an old one
            return;
        // The stage is stored before the message goes out, so that listeners who look it up find
        // it finished.
        Service<CastleService>().UpdateStageData(stage, 1, 60, StageDifficulty::Common);
        Messages::Publish(CampaignMessages::FINISH_STAGE, stage, true, 1.f);
        Won = std::min(Won + 1, 30);
    }

    void Leave()
    {
        // Pages that want an answer get one through their button. If the button isn't there, or
        // the page isn't listed, the page is closed from outside.
        static const std::map<std::string, const char*> ways{{"Consent", "Younger"},
            {"PrivacyPolicy", "Understood"}, {"Reward", "Go on"}, {"CardUnlocked", "Go on"}};
        if (const auto way = ways.find(Scenery()); way != ways.end() && Sees(way->second))
            Tap(way->second);
        else
            eng::detach(Service<ISceneryService>().CloseTopScenery());
    }

    void Tidy()
    {
        // Counted before the steward takes it all, or nothing would be left to count. Quests add
        // their number, achievements and medals one each at most.
        Claimed = Service<QuestSystemService>().GetClaimableCount()
            + Service<AchievementService>().CanSomethingBeClaimed()
            + Service<MedalService>().CanSomethingBeClaimed();
        const Steward steward(Context());
        steward.ClaimQuests();
        steward.OpenChests();
        steward.RiseInLevel();
        // Spending comes last, when quests and chests have already brought their share.
        steward.Spend();
    }

    // Kept over all visits, so that a button is new only once.
    std::set<std::string> m_Known;
    eng::DateTime m_Start;
    int m_Tries = 0;
};

TEST(FirstWeeks, AlwaysHaveSomethingToClaimOrAimAtAndOneNewThingAtATime)
{
    Newcomer player;
    int fullDays = 0;
    for (int day = 0; day < 14; ++day) {
        for (const int hour : {8, 20}) {
            player.Visit(day, hour);
            EXPECT_GT(player.Claimed, 0) << "day " << day << ", " << hour << " o'clock";
        }
        // Asked after the evening visit, when both visits have done their part for the day.
        fullDays += player.HasAllOfToday();
        // Days count from 0, so these are the second, the fifth and the last.
        if (day == 1 || day == 4 || day == 13)
            player.FollowQuests();
    }
    EXPECT_EQ(player.AtOnce, std::vector<std::string>());
    EXPECT_GE(fullDays, 12) << "two visits are enough for the quests of a day";
    EXPECT_GE(player.Won, 20);
    EXPECT_EQ(player.Errors, "");
}

/// What pages say at the first visit.
void DrawPages(const std::filesystem::path& file)
{
    Newcomer player;
    player.ComeHome();
    auto& castle = player.Service<CastleService>();
    // Stores 18 stages directly, without fights and their messages. Won stays 0.
    for (size_t stage = 0; stage < 18; ++stage)
        castle.UpdateStageData(castle.GetMainCastleId()->Stages.at(stage), 1, 60, StageDifficulty::Common);
    for (int i = 0; i < 8; ++i)
        player.ComeHome(); // all the news of the castle
    Album album({1080, 1920}, 2);
    // The tap that the last one asks for begins a fight.
    for (const std::string page : {"Map", "Leagues", "Temple", "Profile", "Arena"}) {
        player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/" + page));
        // The word on a page may come after the page itself, and without it there would be nothing
        // to keep or to tap.
        player.WaitUntil([&] { return player.Sees("Target"); }, "a word on " + page);
        player.Wait(2); // it is typed
        album.KeepSmall();
        player.Tap("Target");
        player.Wait(1);
    }
    album.SaveSheet(file, 3);
}

const pictures::Register All{{"tutorial-pages", DrawPages}};

} // namespace
} // namespace Corvane
