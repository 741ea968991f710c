#include "castle/wall/WallSkillSetting.h"

namespace Corvane {

namespace {

/// The entry of a level that counts from 1; beyond the ends the nearest one.
template <class Entry> const Entry& OfLevel(const std::vector<Entry>& entries, int level)
{
    return entries[static_cast<size_t>(std::clamp(level, 1, static_cast<int>(entries.size())) - 1)];
}

} // namespace

const InventoryItemCreateData& WallSkillSetting::GetPrice(int level) const
{
    if (Price.empty())
        throw eng::Error(eng::ErrorKind::InvalidState, GetPath() + " has no Price");
    return OfLevel(Price, level);
}

const WallSkillTierSetup& WallSkillSetting::GetItemAttributeSetup(int level) const
{
    if (m_Tiers.empty())
        throw eng::Error(eng::ErrorKind::Argument,
            "Skill " + GetName() + " tier " + std::to_string(level) + " is out of range.");
    return OfLevel(m_Tiers, level);
}

} // namespace Corvane
