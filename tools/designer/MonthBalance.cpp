#include "designer/MonthBalance.h"

#include "battle/run/MatchMakingService.h"
#include "castle/campaign/CastleService.h"
#include "designer/Traveller.h"
#include "designer/Workers.h"
#include "events/arena/ArenaEventBehaviour.h"
#include "events/dungeon/DungeonEventBehaviour.h"
#include "events/empire/EmpireEventBehaviour.h"
#include "events/eventery/EventeryService.h"
#include "events/leagues/LeaguesService.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "quests/UserLevelService.h"
#include "settings/SettingsManager.h"
#include "userdata/time/ITimeService.h"

#include <cstdio>

namespace Corvane {

namespace {

constexpr int Visits[] = {8, 13, 20}; // o'clock
constexpr int Patience = 2; // defeats in a visit, then something else is played

/// One day of one player; all but the battles as they stand in the evening.
struct Day {
    Corvane::Hand Hand;
    int Number; // from 1
    int Stages, HardStages, Level, Trophies;
    int64_t Power, Coins, Gems;
    int Campaign, CampaignWins, Arena, ArenaWins, Dungeons, DungeonFloors, Empire, EmpireWins; // battles
    int Seconds; // of all battles, at the speed that players see
};

/// Comes three times a day, fights as long as energy and tickets last, and spends all rewards.
class Resident {
public:
    Resident(Hand hand, uint32_t seed)
        : m_Player(hand, seed)
        , m_Start(m_Player.Service<ITimeService>().Now().date())
    {
        m_Day.Hand = hand;
    }

    Day Live(int number)
    {
        const Hand hand = m_Day.Hand;
        m_Day = {};
        m_Day.Hand = hand;
        m_Day.Number = number;
        for (const int hour : Visits) {
            m_Player.Service<ITimeService>().SetServerTimeUtc(
                m_Start + eng::TimeSpan::ofDays(number) + eng::TimeSpan::ofHours(hour));
            m_Player.Rest();
            m_Player.UseRewards();
            PlayCampaign();
            PlayEvents();
        }
        m_Day.Stages = Won(StageDifficulty::Common);
        m_Day.HardStages = Won(StageDifficulty::Epic);
        m_Day.Level = m_Player.Service<UserLevelService>().GetLevel();
        m_Day.Trophies = m_Player.Service<LeaguesService>().GetScore();
        m_Day.Power = m_Player.Power();
        m_Day.Coins = Has(Items().CoinID);
        ItemSettingsID gems;
        gems.setText("Items/Currencies/Gems");
        m_Day.Gems = Has(gems);
        return m_Day;
    }

private:
    static const ItemSettingsCollection& Items() { return *SettingsManager::Get<ItemSettingsCollection>(); }
    CastleService& Castles() const { return m_Player.Service<CastleService>(); }
    const std::vector<StageSettingId>& Stages() const { return Castles().GetMainCastleId()->Stages; }
    int64_t Has(const ItemSettingsID& item) const
    {
        return m_Player.Service<IInventoryController>().GetItemsCountByID(item);
    }
    int Won(StageDifficulty difficulty) const
    {
        return static_cast<int>(std::ranges::count_if(Stages(),
            [&](const StageSettingId& stage) { return Castles().IsStageCleared(stage, difficulty); }));
    }

    /// Answers whether it was won; none: the player can't pay for it.
    std::optional<bool> Fight(const MatchRequest& request)
    {
        if (!m_Player.Service<IInventoryController>().Consume(request.Price, request.PriceSource))
            return {};
        const Traveller::Battle battle = m_Player.Fight(request);
        m_Day.Seconds += battle.Seconds;
        m_Player.UseRewards();
        return battle.Win;
    }

    void PlayCampaign()
    {
        for (int defeats = 0;;) {
            const auto last = static_cast<int>(Stages().size());
            const auto difficulty
                = Won(StageDifficulty::Common) < last ? StageDifficulty::Common : StageDifficulty::Epic;
            const int next = Won(difficulty);
            if (next == last)
                return;
            // Whoever is stuck earns something at the stage before.
            const StageSettingId& stage
                = Stages()[static_cast<size_t>(defeats < Patience ? next : std::max(next - 1, 0))];
            Castles().SetDifficulty(difficulty);
            const std::optional<bool> win = Fight({.Castle = Castles().GetMainCastleId(),
                .Stage = stage,
                .Price = {{Items().EnergyID, stage->EnergyCost}}});
            if (!win)
                return;
            m_Player.OpenChestsOf(stage);
            if (defeats < Patience) {
                ++m_Day.Campaign;
                m_Day.CampaignWins += *win;
                defeats = *win ? 0 : defeats + 1;
            }
        }
    }

    void PlayEvents()
    {
        auto& events = m_Player.Service<EventeryService>();
        for (const EventeryEventSettingId& id : OpenEvents()) {
            if (auto* arena = events.GetBehaviour<ArenaEventBehaviour>(id))
                PlayArena(*arena);
            else if (auto* dungeon = events.GetBehaviour<DungeonEventBehaviour>(id))
                PlayDungeon(*dungeon);
            else if (auto* place = events.GetBehaviour<EmpireEventBehaviour>(id))
                PlayEmpire(*place);
        }
    }
    std::vector<EventeryEventSettingId> OpenEvents() const
    {
        std::vector<EventeryEventSettingId> open;
        for (const auto& id : SettingsManager::Get<EventeryEventSettingCollection>()->GetAllSettingIds())
            if (m_Player.Service<EventeryService>().GetBehaviour(id))
                open.push_back(id);
        return open;
    }

    void PlayArena(ArenaEventBehaviour& arena)
    {
        while (const std::optional<bool> win = Fight(arena.GetRequest())) {
            ++m_Day.Arena;
            m_Day.ArenaWins += *win;
        }
    }

    void PlayDungeon(DungeonEventBehaviour& dungeon)
    {
        while (dungeon.CanPlayCondition()) {
            const int before = dungeon.GetFloorNumber();
            const std::optional<bool> win = Fight(dungeon.GetRequest());
            if (!win)
                return;
            ++m_Day.Dungeons;
            m_Day.DungeonFloors += std::max(dungeon.GetFloorNumber() + (*win ? 0 : 1) - before, 0);
        }
    }

    void PlayEmpire(EmpireEventBehaviour& place)
    {
        for (int defeats = 0; defeats < Patience && !place.IsEventFinished();) {
            const std::optional<bool> win = Fight(place.GetRequest());
            if (!win)
                return;
            ++m_Day.Empire;
            m_Day.EmpireWins += *win;
            defeats += !*win;
        }
    }

    Traveller m_Player;
    const eng::DateTime m_Start;
    Day m_Day{};
};

/// "12 (75%)"
std::string WonOf(double battles, double wins)
{
    char text[40];
    std::snprintf(text, sizeof text, "%.1f (%.0f%%)", battles, battles > 0 ? 100 * wins / battles : 0);
    return battles > 0 ? text : "-";
}

std::string Describe(const std::vector<const Day*>& players)
{
    const auto mean = [&](auto Day::* field) {
        double sum = 0;
        for (const Day* day : players)
            sum += static_cast<double>(day->*field);
        return sum / static_cast<double>(players.size());
    };
    const double floors = mean(&Day::DungeonFloors), runs = mean(&Day::Dungeons);
    char line[300];
    std::snprintf(line, sizeof line,
        "%5d %7.1f %5.1f %6.1f %7.0f %7.0f %6.0f %12s %12s %8.0f %12s %8.1f %8.0f\n", players.front()->Number,
        mean(&Day::Stages), mean(&Day::HardStages), mean(&Day::Level), mean(&Day::Power), mean(&Day::Coins),
        mean(&Day::Gems), WonOf(mean(&Day::Campaign), mean(&Day::CampaignWins)).c_str(),
        WonOf(mean(&Day::Arena), mean(&Day::ArenaWins)).c_str(), mean(&Day::Trophies),
        WonOf(mean(&Day::Empire), mean(&Day::EmpireWins)).c_str(), runs > 0 ? floors / runs : 0,
        mean(&Day::Seconds) / 60);
    return line;
}

} // namespace

std::string DescribeMonth(int days, int players)
{
    const auto lives = RecordsOfAllCores<Day>(players * static_cast<int>(std::size(Skills)), [=](int job) {
        Resident player(HandOf(job), static_cast<uint32_t>(job));
        std::vector<Day> life;
        for (int day = 1; day <= days; ++day)
            life.push_back(player.Live(day));
        return life;
    });
    std::string text;
    for (const auto& [skill, name] : Skills) {
        text += std::string("Players who ") + name
            + "; battles are those of the day, with the share that was won\n"
              "  day  stages  hard  level   power   coins   gems     campaign        arena trophies       "
              "empire   "
              "floors  minutes\n";
        for (int number = 1; number <= days; ++number) {
            std::vector<const Day*> of;
            for (const Day& day : lives)
                if (day.Hand == skill && day.Number == number)
                    of.push_back(&day);
            if (!of.empty())
                text += Describe(of);
        }
    }
    return text;
}

} // namespace Corvane
