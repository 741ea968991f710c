#include "designer/CardReport.h"

#include "abilities/bonus/BonusAbilitySetting.h"
#include "engine/app/Engine.h"
#include "settings/SettingsManager.h"

#include <cmath>
#include <cstdio>
#include <map>

namespace Corvane {

namespace {

constexpr std::pair<CardAim, const char*> Names[] = {{CardAim::OwnDamage, "its damage"},
    {CardAim::AllDamage, "all damage"}, {CardAim::Siege, "their siege"}, {CardAim::WallLoss, "wall's loss"},
    {CardAim::WallHealth, "the wall"}, {CardAim::EnemyHealth, "their health"}};

double FigureOf(CardAim aim, const TrialFigures& figures)
{
    switch (aim) {
    case CardAim::OwnDamage:
        return static_cast<double>(figures.Own);
    case CardAim::AllDamage:
        return static_cast<double>(figures.Damage);
    case CardAim::Siege:
        return figures.Siege;
    case CardAim::WallLoss:
        return static_cast<double>(figures.WallLost);
    case CardAim::WallHealth:
        return static_cast<double>(figures.WallHealth);
    case CardAim::EnemyHealth:
        return static_cast<double>(figures.EnemyHealth);
    }
    return 0;
}

struct Row {
    std::string Name;
    CardAim Aim = CardAim::OwnDamage;
    bool IsOffered = true;
    double Before = 0, Change = 0, Error = 0; // the last two as shares of the first
    int Offers = 0, Best = 0;

    bool KeepsPromise() const
    {
        return IsOffered && std::abs(Change) >= 0.05 && std::abs(Change) > 2 * Error;
    }
};

/// The mean of the differences, and how far it may be off by chance.
void Judge(Row& row, const std::vector<const CardTrial*>& trials)
{
    const auto count = static_cast<double>(trials.size());
    double sum = 0, squares = 0;
    for (const CardTrial* trial : trials) {
        row.IsOffered = row.IsOffered && trial->IsOffered;
        row.Before += FigureOf(row.Aim, trial->Without) / count;
        const double change = FigureOf(row.Aim, trial->With) - FigureOf(row.Aim, trial->Without);
        sum += change;
        squares += change * change;
    }
    const double base = std::max(std::abs(row.Before), 1.), mean = sum / count;
    row.Change = mean / base;
    row.Error = std::sqrt(std::max(squares / count - mean * mean, 0.) / count) / base;
}

std::string Line(const Row& row)
{
    if (!row.IsOffered)
        return row.Name + ": never offered\n";
    const char* aim = std::ranges::find(Names, row.Aim, &std::pair<CardAim, const char*>::first)->second;
    char text[200];
    std::snprintf(text, sizeof text, "%-4s %-20s %-13s %9.0f %+6.0f%% +-%3.0f%% %7d %5.0f%%\n",
        row.KeepsPromise() ? "" : "!", row.Name.c_str(), aim, row.Before, 100 * row.Change, 100 * row.Error,
        row.Offers, row.Offers > 0 ? 100. * row.Best / row.Offers : 0);
    return text;
}

} // namespace

std::string DescribeCards(const std::vector<CardTrial>& trials, const std::vector<OfferTrial>& offers)
{
    const eng::Engine engine({});
    SettingsManager::LoadSetting();
    std::map<int, std::vector<const CardTrial*>> byCard;
    for (const CardTrial& trial : trials)
        byCard[trial.Card].push_back(&trial);
    const auto cards = SettingsManager::Get<BonusAbilitySettingCollection>()->GetAllSettingIds();
    std::vector<Row> rows;
    for (const auto& [card, ofCard] : byCard) {
        Row& row = rows.emplace_back(
            Row{.Name = cards[static_cast<size_t>(card)]->GetName(), .Aim = ofCard.front()->Aim});
        Judge(row, ofCard);
        for (const OfferTrial& offer : offers) {
            row.Offers += std::ranges::count(offer.Cards, card) > 0;
            row.Best += offer.Best == card;
        }
    }
    SettingsManager::Unload();
    std::ranges::sort(rows, {}, [](const Row& row) {
        return std::pair(row.KeepsPromise(), -static_cast<double>(row.Best) / std::max(row.Offers, 1));
    });
    std::string text = "     card                 promises         before  change   sure  offers  best\n";
    for (const Row& row : rows)
        text += Line(row);
    return text;
}

} // namespace Corvane
