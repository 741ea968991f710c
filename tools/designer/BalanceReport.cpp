#include "designer/BalanceReport.h"

#include "designer/Resident.h"
#include "designer/Workers.h"
#include "engine/data/Format.h"

#include <cstdio>
#include <map>
#include <utility>

namespace Corvane {

namespace {

constexpr int StagesOfAnAct = 10;

/// How many battles there were, and how many of them were won at the first try.
struct BattleCount {
    int Battles = 0, FirstTries = 0, FirstWins = 0;

    void Add(const CareerBattle& battle)
    {
        ++Battles;
        FirstTries += battle.Try == 1;
        FirstWins += battle.Try == 1 && battle.Win;
    }
};

/// Battles of players who favour the same means.
class MeansRow {
public:
    void Add(const CareerBattle& battle)
    {
        m_Count.Add(battle);
        const double all = std::max(battle.Damage.Sum(), 1.); // each battle counts alike, the early ones too
        m_Shares.Weapon += battle.Damage.Weapon / all;
        m_Shares.Heroes += battle.Damage.Heroes / all;
        m_Shares.Traps += battle.Damage.Traps / all;
        m_Shares.Wall += battle.Damage.Wall / all;
        m_Shares.Commander += battle.Damage.Commander / all;
    }
    std::string Text(const std::string& name, double players) const
    {
        const auto percent = [this](double sum) { return 100 * sum / m_Count.Battles; };
        char text[200];
        std::snprintf(text, sizeof text, "%-16s %7.1f %8d%% %6.0f%% %5.0f%% %5.0f%% %5.0f%% %8.0f%%\n",
            name.c_str(), m_Count.Battles / players,
            100 * m_Count.FirstWins / std::max(m_Count.FirstTries, 1), percent(m_Shares.Weapon),
            percent(m_Shares.Heroes), percent(m_Shares.Traps), percent(m_Shares.Wall),
            percent(m_Shares.Commander));
        return text;
    }
    static constexpr const char* Head
        = "favours          battles first try  weapon heroes  traps   wall commander\n";

private:
    BattleCount m_Count;
    DamageBySource m_Shares{};
};

/// Sums of battles, and what they come to.
class Row {
public:
    void Add(const CareerBattle& battle)
    {
        m_Count.Add(battle);
        m_Wins += battle.Win;
        m_Stars += battle.Stars;
        m_Seconds += battle.Seconds;
        m_Longest = std::max(m_Longest, battle.Seconds);
        m_Health += static_cast<double>(battle.WallHealth);
        m_Power += battle.Power;
        if (battle.Win) { // the others end too early to tell
            m_Cards += battle.Cards;
            m_LastCard += static_cast<double>(battle.LastCard);
        } else {
            m_LostAt += static_cast<double>(battle.Progress);
        }
        m_Bosses += battle.HasBoss;
        m_BossesAtWall += battle.BossAtWall;
    }
    int Battles() const { return m_Count.Battles; }
    int FirstTries() const { return m_Count.FirstTries; }
    std::string Text(const std::string& name) const
    {
        char text[200];
        const int battles = m_Count.Battles, seconds = m_Seconds / battles;
        std::snprintf(text, sizeof text,
            "%-34s %6lld %7d %5d%% %9s %5d:%02d %6d:%02d %4.0f%% %5s %5s %4s%% %6s %7s\n", name.c_str(),
            static_cast<long long>(m_Power / battles), battles, 100 * m_Wins / battles,
            Share(m_Count.FirstWins, m_Count.FirstTries).c_str(), seconds / 60, seconds % 60, m_Longest / 60,
            m_Longest % 60, 100 * m_Health / battles, Mean(m_Stars, m_Wins).c_str(),
            Mean(m_Cards, m_Wins).c_str(),
            std::to_string(static_cast<int>(100 * m_LastCard / std::max(m_Wins, 1))).c_str(),
            Share(m_BossesAtWall, m_Bosses).c_str(),
            Share(static_cast<int>(100 * m_LostAt), 100 * (battles - m_Wins)).c_str());
        return text;
    }
    static constexpr const char* Head
        = "                                    power battles    won first try  length longest wall stars "
          "cards until boss at wall lost at\n";

private:
    static std::string Share(int part, int all)
    {
        return all > 0 ? std::to_string(100 * part / all) + "%" : "-";
    }
    static std::string Mean(int sum, int count)
    {
        char text[20];
        std::snprintf(text, sizeof text, "%.1f", static_cast<double>(sum) / count);
        return count > 0 ? text : "-";
    }

    BattleCount m_Count;
    int m_Wins = 0, m_Stars = 0, m_Seconds = 0, m_Longest = 0, m_Cards = 0, m_Bosses = 0, m_BossesAtWall = 0;
    double m_Health = 0, m_LastCard = 0, m_LostAt = 0;
    int64_t m_Power = 0;
};

/// Battles for each stage, a column for each means: where its players get stuck.
std::string DescribeStages(std::span<const CareerBattle> battles)
{
    std::map<std::pair<bool, int>, std::map<Means, std::pair<int, int>>> stages; // battles, players
    for (const CareerBattle& battle : battles) {
        auto& [count, players] = stages[{battle.IsHard, battle.Stage}][battle.Favoured];
        ++count;
        players += battle.Try == 1;
    }
    std::string text = "battles a stage ";
    char cell[40];
    for (const auto& [means, name] : AllMeans) {
        std::snprintf(cell, sizeof cell, "%7s", name.data());
        text += cell;
    }
    for (const auto& [stage, row] : stages) {
        std::snprintf(cell, sizeof cell, "\n   %s%-8d", stage.first ? "hard " : "     ", stage.second);
        text += cell;
        for (const auto& [means, sums] : row) {
            std::snprintf(cell, sizeof cell, "%7.1f", static_cast<double>(sums.first) / sums.second);
            text += cell;
        }
    }
    return text + '\n';
}

} // namespace

std::vector<CareerBattle> PlayCareers(const CareerRules& rules, int players)
{
    return RecordsOfAllCores<CareerBattle>(
        players, [&rules](int seed) { return PlayCareer(rules, static_cast<uint32_t>(seed)); });
}

std::vector<CareerBattle> PlayForEachMeans(Hand hand, int lastStage, int players)
{
    constexpr int Kinds = std::size(AllMeans);
    return RecordsOfAllCores<CareerBattle>(players * Kinds, [=](int job) {
        Resident player(hand, static_cast<uint32_t>(1 + (job - 1) / Kinds));
        player.Favour(AllMeans[job % Kinds].first);
        player.LiveUntil(lastStage);
        return player.Campaign();
    });
}

std::string DescribeMeans(std::span<const CareerBattle> battles)
{
    std::string text = MeansRow::Head;
    for (const auto& [means, name] : AllMeans) {
        MeansRow all;
        std::map<std::pair<bool, int>, MeansRow> acts; // the hard ones last
        int players = 0;
        for (const CareerBattle& battle : battles) {
            if (battle.Favoured != means)
                continue;
            players += !battle.IsHard && battle.Stage == 1 && battle.Try == 1;
            all.Add(battle);
            acts[{battle.IsHard, (battle.Stage - 1) / StagesOfAnAct}].Add(battle);
        }
        if (players == 0)
            continue;
        text += all.Text(std::string(name), players);
        for (const auto& [act, row] : acts)
            text += row.Text(
                (act.first ? "   hard act " : "   act ") + std::to_string(act.second + 1), players);
    }
    return text + DescribeStages(battles);
}

std::string DescribeBalance(std::span<const CareerBattle> battles, std::span<const std::string> stageNames)
{
    std::map<std::pair<bool, int>, std::map<int, Row>> levels; // of each stage, the normal ones first
    std::map<std::pair<bool, int>, Row> stages;
    for (const CareerBattle& battle : battles) {
        stages[{battle.IsHard, battle.Stage}].Add(battle);
        levels[{battle.IsHard, battle.Stage}][battle.Level].Add(battle);
    }
    std::string text = Row::Head;
    int battlesBefore = 0;
    for (const auto& [stage, row] : stages) {
        if (stage.second % StagesOfAnAct == 1 && battlesBefore > 0)
            text += eng::format("-- a new act, after {0:0.0} battles\n",
                static_cast<double>(battlesBefore) / stages.begin()->second.FirstTries());
        battlesBefore += row.Battles();
        const bool isOneLevel = levels[stage].size() == 1;
        text += row.Text(stageNames[static_cast<size_t>(stage.second - 1)] + (stage.first ? ", hard" : "")
            + (isOneLevel ? ", level " + std::to_string(levels[stage].begin()->first) : ""));
        for (const auto& [level, levelRow] : levels[stage])
            if (!isOneLevel)
                text += levelRow.Text("   level " + std::to_string(level));
    }
    return text;
}

std::string DescribeNewWeapons(
    std::span<const CareerBattle> battles, std::span<const std::string> weaponNames)
{
    std::map<int, std::pair<Row, Row>> rows; // with it, and without
    for (size_t i = 0; i + 1 < battles.size(); ++i)
        if (const int weapon = battles[i].Weapon; weapon > 0) {
            rows[weapon].first.Add(battles[i]);
            rows[weapon].second.Add(battles[i + 1]);
        }
    std::string text = Row::Head;
    for (const auto& [weapon, pair] : rows)
        text += pair.first.Text(weaponNames[static_cast<size_t>(weapon)])
            + pair.second.Text("   with the " + weaponNames.front());
    return text;
}

} // namespace Corvane
