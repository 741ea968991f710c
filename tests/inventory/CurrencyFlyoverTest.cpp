/*
 * Checks how many icons fly for an amount, for an item with its own amount per icon and for one
 * without.
 */
#include "inventory/CurrencyFlyoverSettings.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

TEST(CurrencyFlyover, SendsAsManyIconsAsThereIsToTell)
{
    CurrencyFlyoverSettings settings;
    const ItemSettingsID coins(eng::Guid::random()), gems(eng::Guid::random());
    settings.m_AmountPerParticle.emplace_back().Item = gems;
    settings.m_AmountPerParticle.back().Amount = 2;
    struct Case {
        ItemSettingsID Item;
        int Amount, Icons;
    };
    // Halves go to the even number: 5 / 2 = 2.5 gives 2, but 7 / 2 = 3.5 gives 4.
    for (const Case& c :
        {Case{coins, 100, 7}, {coins, 10, 1}, {coins, 1, 1}, {coins, 1000, 10}, {gems, 5, 2}, {gems, 7, 4}})
        EXPECT_EQ(settings.GetParticleAmount(c.Item, c.Amount), c.Icons) << c.Amount;
}

} // namespace
} // namespace Corvane
