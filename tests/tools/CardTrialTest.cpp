/*
 * Tries cards in eight shares, each a test of its own, and expects that every card tried was
 * offered and made a difference. The names serve only the messages and are read from the settings
 * before the trials begin.
 */
#include "designer/CardTrial.h"
#include "Reports.h"
#include "abilities/bonus/BonusAbilitySetting.h"
#include "engine/app/Engine.h"
#include "settings/SettingsManager.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

constexpr int Shares = 8; // they run side by side

std::vector<std::string> CardNames()
{
    const eng::Engine engine({});
    SettingsManager::LoadSetting();
    std::vector<std::string> names;
    // The names are copied into strings, so they outlast Unload and the engine.
    for (const auto& card : SettingsManager::Get<BonusAbilitySettingCollection>()->GetAllSettingIds())
        names.push_back(card->GetName());
    SettingsManager::Unload();
    return names;
}

class EachCard : public testing::TestWithParam<int> { };

/// The battle is the same to the last bit but for the card.
TEST_P(EachCard, IsOfferedInSomeRunAndChangesTheBattle)
{
    const std::vector<std::string> names = CardNames();
    const Reports reports;
    for (const CardTrial& trial : TryCards({.Of = Shares, .Rest = GetParam()})) {
        // The card's number is an index into CardNames, so both must count cards in the same
        // order.
        const std::string& name = names[static_cast<size_t>(trial.Card)];
        EXPECT_TRUE(trial.IsOffered) << name << " is never offered";
        EXPECT_TRUE(trial.ChangesSomething()) << name << " does nothing";
    }
    EXPECT_EQ(reports.text(), "");
}

// Range leaves out its end: Rest runs from 0 to 7.
INSTANTIATE_TEST_SUITE_P(Cards, EachCard, testing::Range(0, Shares));

} // namespace
} // namespace Corvane
