/*
 * Compares what cards promised with what they did and writes a table with a row for each card and
 * a column for each stage. DescribePromises groups the trials, SumUp makes one Cell of each group,
 * and Write prints it. Settings are loaded only for the names of the cards.
 */
#include "designer/PromiseReport.h"

#include "abilities/bonus/BonusAbilitySetting.h"
#include "engine/app/Engine.h"
#include "settings/SettingsManager.h"

#include <cmath>
#include <cstdio>
#include <map>
#include <set>

namespace Corvane {

namespace {

// A unit in parentheses marks a promise without a number; HasNumber goes by that first character.
// UnitOf expects each kind to be listed here.
constexpr std::pair<CardPromiseKind, const char*> Units[] = {{CardPromiseKind::Nothing, "(nothing)"},
    {CardPromiseKind::Damage, "damage/s"}, {CardPromiseKind::Strong, "(strong)"},
    {CardPromiseKind::TrapHit, "damage/hit"}, {CardPromiseKind::TrapEnough, "(enough)"},
    {CardPromiseKind::TrapStrong, "(strong)"}, {CardPromiseKind::TrapIdle, "(idle)"},
    {CardPromiseKind::WallShots, "wall's/s"}, {CardPromiseKind::WallShotsLater, "(later)"},
    {CardPromiseKind::Weaker, "health/s"}, {CardPromiseKind::Health, "wall"}};

const char* UnitOf(CardPromiseKind promise)
{
    return std::ranges::find(Units, promise, &std::pair<CardPromiseKind, const char*>::first)->second;
}

/// One card in one stage.
struct Cell {
    CardPromiseKind Promise;
    double Promised = 0, Did = 0, Error = 0;

    bool HasNumber() const { return UnitOf(Promise)[0] != '('; }
    bool IsOff() const
    {
        const double off = std::abs(Promised - Did);
        // Promised 90 and did 50 with an error of 15: off by 40, more than both limits of 30, so
        // it is marked. With an error of 25 it could be chance.
        return HasNumber() && off > std::abs(Promised) / 3 && off > 2 * Error;
    }
};

/// Its last word may change from battle to battle: what most of them say counts.
Cell SumUp(const std::vector<StageTrial>& trials)
{
    std::map<CardPromiseKind, int> kinds;
    for (const StageTrial& trial : trials)
        ++kinds[trial.Promise];
    // In a tie the kind with the lowest value wins, as the map is sorted by it. Trials with
    // another kind are left out of the means below.
    Cell cell{std::ranges::max_element(kinds, {}, [](const auto& kind) { return kind.second; })->first};
    const double count = kinds[cell.Promise];
    double squares = 0;
    for (const StageTrial& trial : trials)
        if (trial.Promise == cell.Promise) {
            cell.Promised += trial.Promised / count;
            cell.Did += trial.Did / count;
            squares += std::pow(trial.Did - trial.Promised, 2) / count;
        }
    // The standard error of the mean difference. Differences of 10 and 20 have a mean square of
    // 250 and a squared mean of 225, which gives 5. Rounding could push that below zero, hence the
    // limit. A single trial tells nothing about chance, and infinity keeps IsOff from marking it.
    cell.Error = count > 1
        ? std::sqrt(std::max(squares - std::pow(cell.Did - cell.Promised, 2), 0.) / (count - 1))
        : std::numeric_limits<double>::infinity();
    return cell;
}

// Both forms are 36 characters wide, like the heading of a stage and the blank for a missing one,
// as long as the numbers fit.
std::string Write(const Cell& cell)
{
    char text[100];
    if (cell.HasNumber())
        std::snprintf(text, sizeof text, " %s%-10s %7.0f %7.0f +-%-5.0f", cell.IsOff() ? "!" : " ",
            UnitOf(cell.Promise), cell.Promised, cell.Did, cell.Error);
    else
        std::snprintf(
            text, sizeof text, "  %-10s %7s %7.0f +-%-5.0f", UnitOf(cell.Promise), "", cell.Did, cell.Error);
    return text;
}

} // namespace

std::string DescribePromises(const std::vector<StageTrial>& trials)
{
    const eng::Engine engine({});
    SettingsManager::LoadSetting();
    std::map<int, std::map<int, std::vector<StageTrial>>> byCard;
    std::set<int> stages;
    for (const StageTrial& trial : trials) {
        byCard[trial.Card][trial.Stage].push_back(trial);
        stages.insert(trial.Stage);
    }
    char text[100];
    std::string table = "                    ";
    for (const int stage : stages) {
        std::snprintf(text, sizeof text, "  stage %-3d promised     did chance ", stage);
        table += text;
    }
    table += '\n';
    // The card number of a trial is a position in this list, so the settings must be those that
    // the trials ran with.
    const auto cards = SettingsManager::Get<BonusAbilitySettingCollection>()->GetAllSettingIds();
    for (const auto& [card, byStage] : byCard) {
        std::snprintf(text, sizeof text, "%-20s", cards[static_cast<size_t>(card)]->GetName().c_str());
        table += text;
        for (const int stage : stages)
            table += byStage.contains(stage) ? Write(SumUp(byStage.at(stage))) : std::string(36, ' ');
        table += '\n';
    }
    SettingsManager::Unload();
    return table;
}

} // namespace Corvane
