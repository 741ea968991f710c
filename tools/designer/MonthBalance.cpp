/*
 * Lets simulated players live through their days on several cores and writes tables of how they
 * fared, one block for each skill. DescribeMonth sorts the recorded days into lives, one list of
 * pointers for each player. DescribeLives then cuts these across, by day and by week, and hands
 * whole lives to DescribeTries and DescribePiles. The pointers lead into the records in
 * DescribeMonth, which must stay in place until the text is done.
 */
#include "designer/MonthBalance.h"

#include "designer/Resident.h"
#include "designer/Workers.h"

#include <cstdio>

namespace Corvane {

namespace {

/// "12 (75%)"
std::string WonOf(double battles, double wins)
{
    char text[40];
    // Battles may be a mean over players, hence the decimal: 2.5 battles with 1 win give "2.5
    // (40%)". The division needs its own check, since it happens before the one for "-".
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

// One line of means over the same day of all players. There must be at least one player: the
// number of the day is taken from the first.
std::string DescribeDay(const Days& players)
{
    const auto mean
        = [&](auto Day::* field) { return Sum(players, field) / static_cast<double>(players.size()); };
    // Floors for each run come from the totals, so whoever runs more weighs more: 3 floors in one
    // run and 15 in three give 4.5, not 4.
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
    // The heading in DescribeLives is fixed text, so other goods or another order need a change
    // there too.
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
    // Dungeon runs aren't among these battles. Days holds an entry for each player and day, so the
    // shares are those of all players together.
    const double wins
        = Sum(days, &Day::CampaignWins) + Sum(days, &Day::ArenaWins) + Sum(days, &Day::EmpireWins);
    const double battles = Sum(days, &Day::Campaign) + Sum(days, &Day::Arena) + Sum(days, &Day::Empire);
    const auto withoutUpgrade
        = std::ranges::count_if(days, [](const Day* day) { return day->Upgrades == 0; });
    char line[200];
    // With 40 battles and 22 wins it says 55% won; 6 late defeats of the 18 are 33%. The lower
    // limit of 1 keeps a week without battles or without defeats from dividing by zero.
    std::snprintf(line, sizeof line,
        "  week %d: %.0f%% of all battles won, %.0f%% of defeats in the last third of the waves, "
        "%.0f%% in that of the enemies, %.0f%% of days without an upgrade\n",
        week, 100 * wins / std::max(battles, 1.),
        100 * Sum(days, &Day::LateDefeats) / std::max(battles - wins, 1.),
        100 * Sum(days, &Day::NearDefeats) / std::max(battles - wins, 1.),
        100. * static_cast<double>(withoutUpgrade) / static_cast<double>(days.size()));
    return line;
}

/// How the way through the campaign rises. Nothing if nobody got there.
std::string DescribeTries(const std::vector<Days>& lives, StageDifficulty difficulty)
{
    std::string stages = difficulty == StageDifficulty::Epic ? "  hard stage" : "  stage     ";
    std::string wins = "  first try ", walls = "  wall left ", tries = "  tries     ";
    char cell[20];
    size_t stage = 0;
    for (; stage < StagesCount; ++stage) {
        StageTries sum{};
        for (const Days& life : lives)
            for (const Day* day : life) {
                const StageTries& of = day->Tries[static_cast<size_t>(difficulty)][stage];
                sum.Battles += of.Battles;
                sum.Wins += of.Wins;
                sum.FirstTries += of.FirstTries;
                sum.FirstWins += of.FirstWins;
                sum.Wall += of.Wall;
            }
        // The table ends at the first stage that nobody tried for the first time, which also keeps
        // the divisions below from a zero.
        if (sum.FirstTries == 0)
            break;
        std::snprintf(cell, sizeof cell, "%5zu", stage + 1);
        stages += cell;
        // Whole numbers round down: 2 first wins in 3 first tries show as 66%.
        std::snprintf(cell, sizeof cell, "%4d%%", 100 * sum.FirstWins / sum.FirstTries);
        wins += cell;
        std::snprintf(cell, sizeof cell, "%4.0f%%", 100 * sum.Wall / static_cast<float>(sum.FirstTries));
        walls += cell;
        // Battles for each win. Without a win it shows the battles so far: 7 lost ones give 7.0.
        std::snprintf(cell, sizeof cell, "%5.1f", static_cast<double>(sum.Battles) / std::max(sum.Wins, 1));
        tries += cell;
    }
    return stage == 0 ? "" : stages + "\n" + wins + "\n" + walls + "\n" + tries + "\n";
}

/// Days in a row on which it grew, and nobody had a use for it.
std::string DescribePiles(const std::vector<Days>& lives)
{
    std::string text = "  longest time that it piled up without a use, in days:";
    for (size_t i = 0; i < GoodsCount; ++i) {
        int longest = 0;
        for (const Days& life : lives) {
            int idle = 0;
            // A day with a use sets the count back: idle, idle, used, idle counts 1, 2, 0, 1, and
            // the longest is 2. It is the worst case of a single player, not a mean.
            for (const Day* day : life)
                longest = std::max(longest, idle = day->IsIdle[i] ? idle + 1 : 0);
        }
        text += std::string(" ") + Goods[i] + " " + std::to_string(longest)
            + (i + 1 < GoodsCount ? "," : "\n");
    }
    return text;
}

// All lives must be equally long and there must be at least one, since the first one's length is
// used for all. DescribeMonth sees to both.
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
        // Days count from 0 here. The last week may be short: of ten days, the first seven make
        // week 1 and the other three week 2.
        if (day % 7 == 6 || day + 1 == lives.front().size()) {
            weeks += DescribeWeek(static_cast<int>(day) / 7 + 1, week);
            week.clear();
        }
    }
    return text + weeks + DescribeTries(lives, StageDifficulty::Common)
        + DescribeTries(lives, StageDifficulty::Epic) + DescribePiles(lives);
}

} // namespace

std::string DescribeMonth(int days, int players)
{
    // Each job is one player, who lives all days in order. The job's number decides both the skill
    // and the second argument of Resident.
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
            // Day 1 opens a new life and later days join the last one. This works only while the
            // records keep each player's days together and in order.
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
