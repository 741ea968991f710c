#include "events/temple/BlessingSettings.h"

#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const NeededMembers<BlessingSetting> Needed{"BlessingDescription", "BlessingIcon"};
const CheckedClass<BlessingSetting> Checked([](const BlessingSetting& blessing) {
    const BasicAttributeProviderSetting& provider = blessing.m_AttributeProviderSetting;
    return provider.Attributes.empty() || !provider.AttributeGroupId.IsValid()
        ? Mistakes{"makes nothing stronger: its m_AttributeProviderSetting needs an AttributeGroupId and "
                   "Attributes"}
        : Mistakes();
});

} // namespace

std::string BlessingSetting::GetPower() const
{
    const ItemAttributes& attributes = m_AttributeProviderSetting.Attributes;
    if (attributes.empty())
        return "";
    std::vector<std::string> powers;
    for (const ItemAttribute& attribute : attributes)
        powers.push_back(attribute.Sid->FormatData(attribute.Sid->GetDisplayPower(attribute.V), 1, {}));
    if (!m_OverrideDescription.HasValidTermId())
        return powers.front();
    powers.resize(std::max<size_t>(powers.size(), 2));
    return m_OverrideDescription.GetTranslationFormatted(powers[0], powers[1]);
}

const WeeklyBlessing* TempleCommonSetting::GetWeeklyBlessing(int period) const
{
    if (m_BlessingRotation.empty())
        return nullptr;
    return m_BlessingRotation[static_cast<size_t>(period) % m_BlessingRotation.size()].GetSettings();
}

DailyBlessingId TempleCommonSetting::GetDailyBlessing(size_t slot, int period, eng::Weekday day) const
{
    if (m_DailyBlessingRotation.empty())
        return {};
    const std::vector<BlessingTier>& tiers
        = m_DailyBlessingRotation[static_cast<size_t>(period) % m_DailyBlessingRotation.size()].Tiers;
    if (slot >= tiers.size() || tiers[slot].m_Blessings.empty())
        return {};
    const size_t sinceFriday = (static_cast<size_t>(day) + 2) % 7;
    return tiers[slot].m_Blessings[sinceFriday % tiers[slot].m_Blessings.size()];
}

} // namespace Corvane
