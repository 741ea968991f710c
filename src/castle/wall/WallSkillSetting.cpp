#include "castle/wall/WallSkillSetting.h"

#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const NeededMembers<WallSkillSetting> Needed{
    "m_Icon", "m_SkillName", "m_SkillDescription", "Price", "m_Tiers"};
const CheckedClass<WallSkillSetting> Checked([](const WallSkillSetting& skill) {
    return skill.m_HasAttack && skill.m_AttackSetup.AttackActionId.IsEmpty()
        ? Mistakes{"attacks, but its m_AttackSetup names no AttackActionId"}
        : Mistakes();
});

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
