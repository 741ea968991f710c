/*
 * Runs a game that is killed at random moments, and restarts it on the same save folder until all
 * ladders are finished. In each life LadderPlayer simplifies the settings, starts the unfinished
 * places, reports its purse and fights at random. PlayLaddersBetweenKills is the parent: it reads
 * purses and defeats as text and checks that wins, lights and tickets still agree. The purse must
 * be the first message of a life, since the parent waits for it before it sets the time of the
 * kill.
 */
#include "play/EmpireLadders.h"

#include "battle/BattleMessages.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/StagePlayer.h"
#include "castle/campaign/CastleService.h"
#include "engine/data/Random.h"
#include "events/empire/EmpireEventBehaviour.h"
#include "events/eventery/EventeryService.h"
#include "harness/Victim.h"
#include "inventory/IInventoryController.h"
#include "userdata/time/ITimeService.h"

#include <random>
#include <sstream>

namespace Corvane {
namespace {

constexpr int AllTickets = 1000;
constexpr const char *HasLost = "lost", *IsDone = "done"; // told to the parent

/// A battle costs one ticket, and a won stage brings one light: so the purse tells whether all is right.
class LadderPlayer {
public:
    // Settings are changed before Prepare starts events, and again in each life, since a killed
    // game takes its changes with it. The tell function is kept by reference and has to outlive
    // the player.
    LadderPlayer(const std::string& saves, uint32_t seed, const harness::Victim::Tell& tell)
        : m_Player(Player::Phone{.SaveFolder = saves, .IsExact = false})
        , m_Tell(tell)
        , m_Chance(seed)
    {
        m_Player.PlayWithoutCards();
        const auto& events = *SettingsManager::Get<EventeryEventSettingCollection>();
        for (size_t i = 0; i < events.GetChildCount(); ++i)
            if (const auto* place = dynamic_cast<const EmpireEventSetting*>(&events[i])) {
                m_Places.emplace_back(*place);
                Simplify(const_cast<EmpireEventSetting&>(*place));
            }
        Messages::Subscribe(
            BattleMessages::GameplayBattleCompleted, {this, &LadderPlayer::OnBattleCompleted});
    }

    void Prepare()
    {
        auto& castle = m_Player.Service<CastleService>();
        for (const StageSettingId& stage : castle.GetMainCastleId()->Stages)
            castle.UpdateStageData(stage, 1, 60, StageDifficulty::Common);
        // No wins and no tickets mean a first life, or one killed before its gift was saved. A
        // purse that was saved gets nothing on top, or the count of paid tickets would be wrong.
        if (CountWins() == 0 && Count(Ticket()) == 0)
            m_Player.Service<IInventoryController>().ClaimReward(
                {{Ticket(), AllTickets}, {Named<ItemSettingsID>("Items/Currencies/Gems"), 100'000}});
        m_Player.Wait(4); // events come back
        for (const EventeryEventSettingId& place : m_Places)
            if (!IsFinished(place))
                m_Player.Service<EventeryService>().StartEvent(place,
                    m_Player.Service<ITimeService>().Now()
                        + eng::TimeSpan::ofDays(1000)); // fast machines play for weeks
        m_Player.Wait(0.5);
    }
    /// "12 12 986": won stages, lights, and tickets left.
    std::string Purse() const
    {
        // The parent reads these three numbers in this order, divided by spaces.
        return eng::format("{0} {1} {2}", CountWins(),
            Count(Named<ItemSettingsID>("Items/Currencies/Light Dust")), Count(Ticket()));
    }

    bool Fight() // false: there is nobody left to help
    {
        std::vector<EventeryEventSettingId> open = m_Places;
        std::erase_if(open, [this](const EventeryEventSettingId& place) { return IsFinished(place); });
        if (open.empty())
            return false;
        const auto& place = open[m_Chance.range(size_t(0), open.size())];
        // The task is held here and polled, because results and offers need answers before the
        // battle can end.
        const eng::Task<> battle = m_Player.Service<IEventeryService>().PlayBehaviour(place);
        // Drawn once for the whole battle, so what may happen to it is settled early; the 0.001
        // chance at each look decides just when Interfere acts.
        const double fate = m_Chance.share();
        m_Player.WaitUntil(
            [&] {
                const std::string scenery = m_Player.Scenery();
                if (scenery == "EmpireWin" || scenery == "Lose")
                    m_Player.LeaveResult();
                else if (scenery == "EmpireRevive")
                    Answer();
                else if (scenery == "Battle" && m_Player.Weapon() && m_Chance.share() < 0.001)
                    Interfere(fate);
                return !battle.pending();
            },
            "the end of a battle", 900);
        return true;
    }

private:
    static ItemSettingsID Ticket() { return Named<ItemSettingsID>("Items/Currencies/Metal Dust"); }
    static void Simplify(EmpireEventSetting& place)
    {
        place.m_EntranceCurrency = Ticket();
        place.m_MinMaxEntranceCost = {1, 1};
        for (EmpireStageSettings& stage : place.m_StageSettings) {
            // Resets the stage to defaults first, so that one light is its whole reward and lights
            // can be compared with wins.
            stage = {};
            stage.StageRewards = {{Named<ItemSettingsID>("Items/Currencies/Light Dust"), 1}};
        }
        CastleSetting& castle = Change(place.m_LocationId);
        castle.CommonGlobalAttributes.CalculatedAttributes.clear();
        for (const StageSettingId& stage : castle.Stages)
            Change(stage).SpawnPreset = StageNamed("01 Wheat Fields")->SpawnPreset;
    }

    int Count(const ItemSettingsID& item) const
    {
        return m_Player.Service<IInventoryController>().GetItemsCountByID(item);
    }
    int CountWins() const
    {
        // A completed place counts with all its stages, a running one with its wins, capped at the
        // stage count; one with neither adds nothing.
        int wins = 0;
        for (const EventeryEventSettingId& place : m_Places) {
            const auto& events = m_Player.Service<IEventeryService>();
            const auto& setting = dynamic_cast<const EmpireEventSetting&>(*place);
            if (events.IsCompleted(place))
                wins += setting.GetStageCount();
            else if (const auto* event = events.GetBehaviour<EmpireEventBehaviour>(place))
                wins += std::min(event->GetWinCount(), setting.GetStageCount());
        }
        return wins;
    }
    bool IsFinished(const EventeryEventSettingId& place) const
    {
        const auto& events = m_Player.Service<IEventeryService>();
        const auto* event = events.GetBehaviour<EmpireEventBehaviour>(place);
        return events.IsCompleted(place) || (event && event->IsEventFinished());
    }

    void Interfere(double fate) const
    {
        // A fate of 0.05 leaves, 0.25 brings the wall down, 0.7 changes nothing. As it stays the
        // same for the battle, a wall that has risen can fall again.
        if (fate < 0.1)
            m_Player.Run().LeaveGameplay();
        else if (fate < 0.4)
            m_Player.InBattle<WallDefendedBase>().Kill();
    }
    void Answer()
    {
        m_Player.ComeTo("EmpireRevive");
        m_Player.Wait(0.5);
        m_Player.Tap(m_Chance.share() < 0.6 ? "Rise" : "Give up");
        // Fight's next look must not find the same offer again, so this returns only when the page
        // is gone.
        m_Player.WaitUntil([this] { return m_Player.Scenery() != "EmpireRevive"; }, "the answer");
    }
    void OnBattleCompleted(const MatchData&, bool win, const BattleCombatTotals&)
    {
        if (!win)
            m_Tell(HasLost); // before it can be on the disk
    }

    StagePlayer m_Player;
    const harness::Victim::Tell& m_Tell;
    eng::Generator m_Chance;
    std::vector<EventeryEventSettingId> m_Places;
};

void Live(const std::string& saves, uint32_t seed, const harness::Victim::Tell& tell)
{
    LadderPlayer player(saves, seed, tell);
    player.Prepare();
    // What was loaded from the disk, before anything new is played.
    tell(player.Purse());
    while (player.Fight()) { }
    tell(player.Purse());
    tell(IsDone);
}

} // namespace

void PlayLaddersBetweenKills(double secondsBetweenKills, uint32_t seed)
{
    const TemporaryFolder saves;
    std::mt19937 random(seed);
    int losses = 0; // that have cost their tickets
    bool isDone = false;
    for (int life = 0; !isDone; ++life) {
        SCOPED_TRACE("life " + std::to_string(life));
        harness::Victim game([&](const harness::Victim::Tell& tell) {
            // Another seed for each life, otherwise a new life would repeat the choices of the
            // last.
            Live(saves.Path(), seed + static_cast<uint32_t>(life), tell);
        });
        const auto check = [&](const std::string& purse) {
            int wins = 0, lights = 0, tickets = 0;
            std::istringstream(purse) >> wins >> lights >> tickets;
            EXPECT_EQ(lights, wins) << "each won stage pays once";
            // For "12 12 986" that is 1000 - 986 - 12 = 2: two tickets spent without a win, so two
            // defeats.
            const int paid = AllTickets - tickets - wins;
            // The last defeat may not have been saved, and a kill after the first wave costs its ticket.
            EXPECT_LE(std::abs(paid - losses), 1) << paid << " tickets for " << losses << " defeats";
            // Takes over what the save says, so that a difference of one from this kill doesn't
            // add up with that of the next.
            losses = paid;
        };
        const std::optional<std::string> purse = game.next();
        ASSERT_TRUE(purse) << "the game doesn't start";
        check(*purse);
        // Kills come after random times whose mean is secondsBetweenKills, so they can hit any
        // moment of play; the mean must be above zero.
        game.killAfter(
            std::exponential_distribution(1 / secondsBetweenKills)(random), [&](const std::string& told) {
                if (told == HasLost)
                    ++losses;
                else if (told == IsDone)
                    isDone = true;
                else
                    check(told);
            });
        // A wrong purse would go on being wrong in later lives, so the first failure ends the
        // test.
        if (testing::Test::HasFailure())
            return;
    }
}

} // namespace Corvane
