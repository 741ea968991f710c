#include "designer/MonthBalance.h"

#include "battle/run/MatchMakingService.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StoryActs.h"
#include "castle/raid/RaidService.h"
#include "designer/GameData.h"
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
#include "shop/IPurchaseService.h"
#include "userdata/time/ITimeService.h"

#include <cstdio>
#include <unordered_set>

namespace Corvane {

namespace {

constexpr int Visits[] = {8, 13, 20}; // o'clock
constexpr int VisitSeconds = 15 * 60; // of battle
constexpr int Patience = 2; // defeats in a visit, then something else is played
constexpr float LastThird = 2 / 3.f; // of a battle begins there

/// What may pile up.
constexpr const char* Goods[] = {"Currencies/Coins", "Currencies/Gems", "Currencies/Energy",
    "Currencies/Stardust", "Currencies/Metal Dust", "Units/Twin Cannon"};
constexpr size_t GoodsCount = std::size(Goods);

/// The first try of a stage, before anybody knows what comes there.
struct FirstTry {
    int Tries, Wins; // 0 or 1: another day holds it, or it was lost
    float Wall; // the share of its health that is left
};
constexpr size_t StagesCount = 30; // of the campaign; the table has no room for more

/// One day of one player; all but the battles as they stand in the evening.
struct Day {
    Corvane::Hand Hand;
    int Number; // from 1
    int Stages, HardStages, Level, Trophies;
    int64_t Power;
    double Damage; // a second, of the weapon in hand
    int64_t Has[GoodsCount]; // of each of the goods
    bool IsIdle[GoodsCount]; // it grew, and nothing was bought with it
    int Upgrades; // that were paid
    // Not in dungeons, whose floors never end. Waves don't wait for each other, so the last may find many
    // alive.
    int LateDefeats, NearDefeats; // in the last third of the waves, or of the enemies
    int Campaign, CampaignWins, Arena, ArenaWins, Dungeons, DungeonFloors, Empire, EmpireWins; // battles
    int Seconds; // of all battles, at the speed that players see
    FirstTry FirstTries[StagesCount]; // at the common difficulty
};

/// Comes three times a day for a quarter of an hour of battles: the campaign, while he wins, and events. He
/// takes all rewards, follows the game's advice, and spends gems on chests and coins.
class Resident {
public:
    Resident(Hand hand, uint32_t seed)
        : m_Player(hand, seed)
        , m_Start(m_Player.Service<ITimeService>().Now().date())
    {
        m_Day.Hand = hand;
        m_Player.Service<IInventoryController>().RegisterAnyItemChange({this, &Resident::OnItemChanged});
    }
    ~Resident()
    {
        m_Player.Service<IInventoryController>().UnRegisterAnyItemChange({this, &Resident::OnItemChanged});
    }

    Day Live(int number)
    {
        const Hand hand = m_Day.Hand;
        const Day before = m_Day;
        m_Day = {};
        m_Day.Hand = hand;
        m_Day.Number = number;
        for (const int hour : Visits) {
            m_Player.Service<ITimeService>().SetServerTimeUtc(
                m_Start + eng::TimeSpan::ofDays(number) + eng::TimeSpan::ofHours(hour));
            m_SecondsLeft = VisitSeconds;
            m_Player.Rest();
            Shop();
            PlayCampaign();
            PlayEvents();
            Shop();
            Raid();
            m_Player.Rest(); // then energy begins to come back
        }
        m_Day.Stages = Won(StageDifficulty::Common);
        m_Day.HardStages = Won(StageDifficulty::Epic);
        m_Day.Level = m_Player.Service<UserLevelService>().GetLevel();
        m_Day.Trophies = m_Player.Service<LeaguesService>().GetScore();
        m_Day.Power = m_Player.Power();
        m_Day.Damage = m_Player.Service<IUpgradeAdvisor>().GetWeaponDamage();
        for (size_t i = 0; i < GoodsCount; ++i) {
            const auto item = Named<ItemSettingsID>(std::string("Items/") + Goods[i]);
            m_Day.Has[i] = Has(item);
            m_Day.IsIdle[i] = m_Day.Has[i] > before.Has[i] && !m_Spent.contains(item);
        }
        m_Spent.clear();
        return m_Day;
    }

private:
    void OnItemChanged(const ItemPointer& item, ItemChangeStatus, int change)
    {
        if (change < 0)
            m_Spent.insert(item->GetSettingsID());
    }

    /// For the energy that is left.
    void Raid()
    {
        const bool isOffered = !m_Player.Service<RaidService>().GetRaidStage().IsEmpty();
        while (isOffered && m_Player.Buy("Shop/Products/Raid")) { }
    }

    /// Free gifts, the best chest that gems can buy, then coins: a price that is too high leads to them.
    void Shop()
    {
        for (const char* gift : {"Shop/Goods/Daily Gift", "Shop/Goods/Wooden Chest"})
            if (const auto* price
                = m_Player.Service<IPurchaseService>().GetPriceInfo(Named<ShopProductSettingsId>(gift));
                price && price->PriceType() == PriceType::Free)
                m_Player.Buy(gift);
        while (m_Player.Buy("Shop/Goods/Royal Chest")) { }
        m_Day.Upgrades += m_Player.FollowAdvice();
        while (SavesForAdvice() && m_Player.Buy("Shop/Goods/Sack of Coins"))
            m_Day.Upgrades += m_Player.FollowAdvice();
    }
    bool SavesForAdvice() const
    {
        const auto advice = m_Player.Service<IUpgradeAdvisor>().GetAdvice();
        return advice && !advice->CanPay;
    }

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

    /// Answers whether it was won; none: the player can't pay for it, or has to go.
    std::optional<bool> Fight(const MatchRequest& request)
    {
        if (m_SecondsLeft <= 0
            || !m_Player.Service<IInventoryController>().Consume(request.Price, request.PriceSource))
            return {};
        const Traveller::Battle battle = m_Player.Fight(request);
        m_Day.Seconds += battle.Seconds;
        m_SecondsLeft -= battle.Seconds;
        m_Last = battle;
        m_Day.Upgrades += m_Player.FollowAdvice(battle.Win || battle.BroughtWeapon);
        return battle.Win;
    }

    void Count(bool win, int Day::* battles, int Day::* wins)
    {
        ++(m_Day.*battles);
        m_Day.*wins += win;
        m_Day.LateDefeats += !win && m_Last.Waves > LastThird;
        m_Day.NearDefeats += !win && m_Last.Enemies >= LastThird;
    }

    struct Target {
        StageSettingId Stage; // none: all is won
        StageDifficulty Difficulty;
    };
    Target NextStage() const
    {
        const auto last = static_cast<int>(Stages().size());
        const auto difficulty
            = Won(StageDifficulty::Common) < last ? StageDifficulty::Common : StageDifficulty::Epic;
        if (Won(difficulty) == last)
            return {};
        const StageSettingId& next = Stages()[static_cast<size_t>(Won(difficulty))];
        const auto& acts = m_Player.Service<StoryActs>();
        if (Castles().IsStageUnlocked(next, difficulty)
            && acts.IsStoryActUnlocked(acts.GetActFromStage(next, difficulty)))
            return {next, difficulty};
        const auto hasStars = std::ranges::find_if(Stages(), [&](const StageSettingId& stage) {
            return !Castles().IsStageCompleted(stage, StageDifficulty::Common);
        });
        return hasStars == Stages().end() ? Target() : Target{*hasStars, StageDifficulty::Common};
    }

    void PlayCampaign()
    {
        for (int defeats = 0; defeats < Patience;) {
            const auto [stage, difficulty] = NextStage();
            if (stage.IsEmpty())
                return;
            Castles().SetDifficulty(difficulty);
            const std::optional<bool> win = Fight({.Castle = Castles().GetMainCastleId(),
                .Stage = stage,
                .Price = {{Items().EnergyID, stage->EnergyCost}}});
            if (!win)
                return;
            m_Player.OpenChestsOf(stage);
            Count(*win, &Day::Campaign, &Day::CampaignWins);
            const auto number = static_cast<size_t>(std::ranges::find(Stages(), stage) - Stages().begin());
            if (difficulty == StageDifficulty::Common && number == m_StagesTried && number < StagesCount)
                m_Day.FirstTries[m_StagesTried++] = {.Tries = 1, .Wins = *win, .Wall = m_Last.Wall};
            defeats = *win ? 0 : defeats + 1;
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
        while (const std::optional<bool> win = Fight(arena.GetRequest()))
            Count(*win, &Day::Arena, &Day::ArenaWins);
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
            Count(*win, &Day::Empire, &Day::EmpireWins);
            defeats += !*win;
        }
    }

    Traveller m_Player;
    std::unordered_set<ItemSettingsID> m_Spent; // today
    int m_SecondsLeft = 0; // of this visit
    size_t m_StagesTried = 0;
    Traveller::Battle m_Last{};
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

using Days = std::vector<const Day*>;

double Sum(const Days& days, auto Day::* field)
{
    double sum = 0;
    for (const Day* day : days)
        sum += static_cast<double>(day->*field);
    return sum;
}

std::string DescribeDay(const Days& players)
{
    const auto mean
        = [&](auto Day::* field) { return Sum(players, field) / static_cast<double>(players.size()); };
    const double floors = mean(&Day::DungeonFloors), runs = mean(&Day::Dungeons);
    char line[400];
    std::snprintf(line, sizeof line,
        "%5d %7.1f %5.1f %6.1f %6.0f %7.0f %9.1f %12s %12s %8.0f %12s %7.1f %8.0f", players.front()->Number,
        mean(&Day::Stages), mean(&Day::HardStages), mean(&Day::Level), mean(&Day::Power), mean(&Day::Damage),
        mean(&Day::Upgrades), WonOf(mean(&Day::Campaign), mean(&Day::CampaignWins)).c_str(),
        WonOf(mean(&Day::Arena), mean(&Day::ArenaWins)).c_str(), mean(&Day::Trophies),
        WonOf(mean(&Day::Empire), mean(&Day::EmpireWins)).c_str(), runs > 0 ? floors / runs : 0,
        mean(&Day::Seconds) / 60);
    std::string text = line;
    for (size_t i = 0; i < GoodsCount; ++i) {
        double has = 0;
        for (const Day* day : players)
            has += static_cast<double>(day->Has[i]) / static_cast<double>(players.size());
        std::snprintf(line, sizeof line, " %7.0f", has);
        text += line;
    }
    return text + "\n";
}

/// What the month shall be: battles won in about half of all tries, near defeats, and something to buy.
std::string DescribeWeek(int week, const Days& days)
{
    const double wins
        = Sum(days, &Day::CampaignWins) + Sum(days, &Day::ArenaWins) + Sum(days, &Day::EmpireWins);
    const double battles = Sum(days, &Day::Campaign) + Sum(days, &Day::Arena) + Sum(days, &Day::Empire);
    const auto withoutUpgrade
        = std::ranges::count_if(days, [](const Day* day) { return day->Upgrades == 0; });
    char line[200];
    std::snprintf(line, sizeof line,
        "  week %d: %.0f%% of all battles won, %.0f%% of defeats in the last third of the waves, "
        "%.0f%% in that of the enemies, %.0f%% of days without an upgrade\n",
        week, 100 * wins / std::max(battles, 1.),
        100 * Sum(days, &Day::LateDefeats) / std::max(battles - wins, 1.),
        100 * Sum(days, &Day::NearDefeats) / std::max(battles - wins, 1.),
        100. * static_cast<double>(withoutUpgrade) / static_cast<double>(days.size()));
    return line;
}

/// How the way through the campaign rises.
std::string DescribeFirstTries(const std::vector<Days>& lives)
{
    std::string stages = "  stage    ", wins = "  first try", walls = "  wall left";
    char cell[20];
    for (size_t stage = 0; stage < StagesCount; ++stage) {
        FirstTry sum{};
        for (const Days& life : lives)
            for (const Day* day : life) {
                sum.Tries += day->FirstTries[stage].Tries;
                sum.Wins += day->FirstTries[stage].Wins;
                sum.Wall += day->FirstTries[stage].Wall;
            }
        if (sum.Tries == 0)
            break;
        std::snprintf(cell, sizeof cell, "%5zu", stage + 1);
        stages += cell;
        std::snprintf(cell, sizeof cell, "%4d%%", 100 * sum.Wins / sum.Tries);
        wins += cell;
        std::snprintf(cell, sizeof cell, "%4.0f%%", 100 * sum.Wall / static_cast<float>(sum.Tries));
        walls += cell;
    }
    return stages + "\n" + wins + "\n" + walls + "\n";
}

/// Days in a row on which it grew, and nobody had a use for it.
std::string DescribePiles(const std::vector<Days>& lives)
{
    std::string text = "  longest time that it piled up without a use, in days:";
    for (size_t i = 0; i < GoodsCount; ++i) {
        int longest = 0;
        for (const Days& life : lives) {
            int idle = 0;
            for (const Day* day : life)
                longest = std::max(longest, idle = day->IsIdle[i] ? idle + 1 : 0);
        }
        text += std::string(" ") + Goods[i] + " " + std::to_string(longest)
            + (i + 1 < GoodsCount ? "," : "\n");
    }
    return text;
}

std::string DescribeLives(std::vector<Days> lives)
{
    std::string text
        = "  day  stages  hard  level  power  damage  upgrades     campaign        arena trophies       "
          "empire  floors  minutes   coins    gems  energy stardust  dust  pieces\n";
    std::string weeks;
    Days week;
    for (size_t day = 0; day < lives.front().size(); ++day) {
        Days today;
        for (const Days& life : lives)
            today.push_back(life[day]);
        text += DescribeDay(today);
        week.insert(week.end(), today.begin(), today.end());
        if (day % 7 == 6 || day + 1 == lives.front().size()) {
            weeks += DescribeWeek(static_cast<int>(day) / 7 + 1, week);
            week.clear();
        }
    }
    return text + weeks + DescribeFirstTries(lives) + DescribePiles(lives);
}

} // namespace

std::string DescribeMonth(int days, int players)
{
    const auto all = RecordsOfAllCores<Day>(players * static_cast<int>(std::size(Skills)), [=](int job) {
        Resident player(HandOf(job), static_cast<uint32_t>(job));
        std::vector<Day> life;
        for (int day = 1; day <= days; ++day)
            life.push_back(player.Live(day));
        return life;
    });
    std::string text;
    for (const auto& [skill, name] : Skills) {
        std::vector<Days> lives; // one follows the other
        for (const Day& day : all) {
            if (day.Hand != skill)
                continue;
            if (day.Number == 1)
                lives.emplace_back();
            lives.back().push_back(&day);
        }
        if (!lives.empty())
            text += std::string("Players who ") + name
                + "; battles are those of the day, with the share that was won\n" + DescribeLives(lives);
    }
    return text;
}

} // namespace Corvane
