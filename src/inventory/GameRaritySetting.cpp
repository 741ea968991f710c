/*
 * Ranks rarities by following NextRarityId from this one upwards until the given rarity turns up
 * or the chain ends.
 */
#include "inventory/GameRaritySetting.h"

#include "settings/CheckedNumbers.h"

namespace Corvane {

namespace {

const CheckedNumbers<RaritySetting> Signed(NumberRange::AnySign, {"SortOrder"});

} // namespace

bool GameRaritySetting::IsRarityBetter(const RaritySettingId& rarity) const
{
    constexpr int MostRarities = 32; // a chain that loops would never end
    // The walk begins with this rarity itself, so equal ones give true: in a chain A, B, C, B
    // finds B and C but not A.
    const GameRaritySetting* next = this;
    for (int i = 0; next && i < MostRarities; ++i) {
        if (next->GetGuid() == rarity.GetGuid())
            return true;
        next = next->NextRarityId.IsEmpty()
            ? nullptr
            : dynamic_cast<const GameRaritySetting*>(next->NextRarityId.GetSettings());
    }
    return false;
}

} // namespace Corvane
