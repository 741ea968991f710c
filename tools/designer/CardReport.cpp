#include "designer/CardReport.h"

#include "abilities/bonus/BonusAbilityAttributes.h"
#include "engine/app/Engine.h"
#include "settings/SettingsManager.h"

#include <cmath>
#include <cstdio>
#include <map>

namespace Corvane {

namespace {

/// What a card's text promises to change.
enum class Promise { OwnDamage, AllDamage, HoldsBack, SavesWall, MendsWall, WeakerEnemies };

constexpr std::pair<Promise, const char*> Names[]
    = {{Promise::OwnDamage, "its damage"}, {Promise::AllDamage, "all damage"},
        {Promise::HoldsBack, "their siege"}, {Promise::SavesWall, "wall's loss"},
        {Promise::MendsWall, "the wall"}, {Promise::WeakerEnemies, "their health"}};

/// Cards whose kind doesn't tell it. Whoever is dazzled still stands there, but strikes nobody; what lasts
/// longer does more.
Promise PromiseOf(const BonusAbilitySetting& card)
{
    static const std::map<std::string_view, Promise> ByUnit = {{"Palisade", Promise::HoldsBack},
        {"Snare", Promise::HoldsBack}, {"Oil Pool", Promise::HoldsBack}, {"Whirl Gate", Promise::HoldsBack},
        {"Scarecrow", Promise::SavesWall}, {"Hungry Flower", Promise::SavesWall}};
    static const std::map<std::string_view, Promise> ByAttribute
        = {{"Push Bonus", Promise::HoldsBack}, {"Freeze Bonus", Promise::HoldsBack},
            {"Dazzle Bonus", Promise::SavesWall}, {"First Stun Bonus", Promise::SavesWall},
            {"Pace Bonus", Promise::HoldsBack}, {"Area Size Bonus", Promise::HoldsBack},
            {"Enemy Attack Bonus", Promise::SavesWall}, {"Health Bonus", Promise::WeakerEnemies}};
    const UnitSettingId unit = card.GetUnit();
    if (card.GetSettingType() == BonusAbilitySettingType::SpawnUnit) {
        const auto byUnit = ByUnit.find(unit->GetName());
        return byUnit == ByUnit.end() ? Promise::AllDamage : byUnit->second;
    }
    if (card.GetSettingType() == BonusAbilitySettingType::AttackItem)
        return Promise::MendsWall;
    const auto& providers = dynamic_cast<const BonusAbilityAttributes&>(card).m_AttributeBonusProviders;
    if (providers.empty() || providers.front().Attrs.empty())
        return Promise::OwnDamage;
    const auto found = ByAttribute.find(providers.front().Attrs.front().Sid->GetName());
    if (found == ByAttribute.end())
        return Promise::OwnDamage;
    const bool isOfOwnHealth = unit.IsValid() && found->second == Promise::WeakerEnemies;
    return isOfOwnHealth ? Promise::MendsWall : found->second; // traps stand before it
}

double FigureOf(Promise promise, const TrialFigures& figures)
{
    switch (promise) {
    case Promise::OwnDamage:
        return static_cast<double>(figures.Own);
    case Promise::AllDamage:
        return static_cast<double>(figures.Damage);
    case Promise::HoldsBack:
        return figures.Siege;
    case Promise::SavesWall:
        return static_cast<double>(figures.WallLost);
    case Promise::MendsWall:
        return static_cast<double>(figures.WallHealth);
    case Promise::WeakerEnemies:
        return static_cast<double>(figures.EnemyHealth);
    }
    return 0;
}

struct Row {
    std::string Name;
    Corvane::Promise Promise = Promise::OwnDamage;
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
        row.Before += FigureOf(row.Promise, trial->Without) / count;
        const double change = FigureOf(row.Promise, trial->With) - FigureOf(row.Promise, trial->Without);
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
    const char* promise
        = std::ranges::find(Names, row.Promise, &std::pair<Promise, const char*>::first)->second;
    char text[200];
    std::snprintf(text, sizeof text, "%-4s %-20s %-13s %9.0f %+6.0f%% +-%3.0f%% %7d %5.0f%%\n",
        row.KeepsPromise() ? "" : "!", row.Name.c_str(), promise, row.Before, 100 * row.Change,
        100 * row.Error, row.Offers, row.Offers > 0 ? 100. * row.Best / row.Offers : 0);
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
        const BonusAbilitySetting& setting = *cards[static_cast<size_t>(card)];
        Row& row = rows.emplace_back(Row{.Name = setting.GetName(), .Promise = PromiseOf(setting)});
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
