/*
 * Writes the formulas of DesignTables as a text table, with a row for each level and a column for
 * each entry of Columns. DescribeFormulas prints the titles with their meanings first, then a row
 * of titles and the rows for levels 1 to 60, for which it calls each entry's At. A new entry in
 * Columns shows up in both parts without further changes.
 */
#include "designer/FormulaTable.h"

#include "abilities/attributes/DesignTables.h"
#include "engine/data/Format.h"

#include <algorithm>

namespace Corvane {

namespace {

constexpr int LastLevel = 60;

// Shared by the armour column and the damage column, so that both speak of the same armour.
double GetArmor(int level)
{
    return DesignTables::BetBodyValue(level, BodyMathEquationType::PlayerArmor);
}

int64_t GetPlayerXP(int level)
{
    return DesignTables::GetPropertyLevelXPs(level, PropertyLevelEquationType::PlayerLevel);
}

std::string Whole(double value)
{
    return eng::format("{0:0}", value);
}

std::string Exact(double value)
{
    return eng::format("{0:0.0}", value);
}

// At is a plain function pointer, so the lambdas in Columns can't capture anything.
struct Column {
    const char *Title, *Meaning;
    std::string (*At)(int level);
};
constexpr Column Columns[] = {
    {"level", "of a player, an item or an enemy", [](int level) { return std::to_string(level); }},
    {"player XP", "that a player needs for it", [](int level) { return std::to_string(GetPlayerXP(level)); }},
    {"item XP", "that an item needs for it; times the powers of its rarity and rank",
        [](int level) { return std::to_string(DesignTables::GetItemXP(level, 1, 1)); }},
    {"item of XP", "the level of an item with the XP of a player of that level",
        [](int level) { return std::to_string(DesignTables::GetItemXPToLevel(GetPlayerXP(level), 1, 1)); }},
    {"power", "of a player", [](int level) { return Exact(DesignTables::GetUserLevelPower(level)); }},
    {"item power", "of an item that attacks",
        [](int level) { return Whole(DesignTables::GetBasePower(level, 0, MathEquationType::AttackItem)); }},
    {"health", "of a player, and his mana",
        [](int level) { return std::to_string(DesignTables::GetManaAndHealth(level)); }},
    {"attack", "of a player's body",
        [](int level) {
            return Whole(DesignTables::BetBodyValue(level, BodyMathEquationType::PlayerAttack));
        }},
    {"armour", "of a player's body", [](int level) { return Exact(GetArmor(level)); }},
    {"less damage", "that this armour lets through, in percent",
        [](int level) { return Exact(DesignTables::GetDmgReduction(level, GetArmor(level)) * 100); }},
    {"attributes", "the levels that an item may ask of a player",
        [](int level) {
            // The end is one past the last level: 3 and 6 are shown as 3-5.
            const auto [first, end] = DesignTables::GetRequiredAttributeLevels(level);
            return std::to_string(first) + "-" + std::to_string(end - 1);
        }},
    {"enemy", "the level of enemies for such a player",
        [](int level) { return std::to_string(DesignTables::GetEnemyLevel(level)); }},
    {"its items", "the level of what they carry",
        [](int level) {
            // Goes from the player's level to the enemy's and from there to its items', while the
            // next column takes the row's level as the enemy's own.
            return std::to_string(DesignTables::GetEnemyItemLevel(DesignTables::GetEnemyLevel(level)));
        }},
    {"enemy health", "of an enemy of that level",
        [](int level) { return std::to_string(DesignTables::GetEnemyHealth(level)); }},
    {"a match", "the level of a player with its health",
        [](int level) {
            const auto health = static_cast<double>(DesignTables::GetEnemyHealth(level));
            return std::to_string(DesignTables::GetLevelFromPower(health));
        }},
    {"as healthy", "the level of an enemy with a player's health",
        [](int level) {
            // The other way round from the column before: here the row's level is a player's, and
            // the result an enemy's.
            const auto health = static_cast<double>(DesignTables::GetManaAndHealth(level));
            return std::to_string(DesignTables::GetEnemyLevelFromHealth(health));
        }},
};

} // namespace

std::string DescribeFormulas()
{
    std::string text;
    for (const Column& column : Columns)
        text += std::string(column.Title) + ": " + column.Meaning + "\n";
    // Level 0 is the row of titles, so At isn't called with 0.
    for (int level = 0; level <= LastLevel; ++level) {
        text += "\n";
        for (const Column& column : Columns) {
            const std::string title = column.Title, cell = level == 0 ? title : column.At(level);
            // At least 9 wide; "enemy health" with its 12 characters gets 14.
            const size_t width = std::max<size_t>(title.size(), 7) + 2;
            // Aligned to the right: in a width of 9, the cell 12.5 gets 5 spaces. The min keeps
            // the unsigned difference from wrapping when a cell is wider than its column.
            text += std::string(width - std::min(width, cell.size()), ' ') + cell;
        }
    }
    return text + "\n";
}

} // namespace Corvane
