#include "cards/gems/GemSetting.h"

#include "cards/BaseUnitSetting.h"
#include "engine/base/Log.h"
#include "settings/CheckedClass.h"
#include "settings/CheckedNumbers.h"

namespace Corvane {

namespace {

const CheckedNumbers<GemSetting> Signed(NumberRange::AnySign, {"m_SortingIndex"});
const NeededMembers<GemSetting> Needed{"m_RI"};
const NeededMembers<GemRarityInfo> NeededAtEach{"ItemAttributeData"};

} // namespace

const eng::Guid& GemRarityInfo::GetAttrGroupId() const
{
    return m_GroupType == AttributeGroupType::UnitAttackGroup ? m_AttackActionId.GetGuid() : GetOwnerGuid();
}

const eng::Guid& GemRarityInfo::GetOwnerGuid() const
{
    return IsUnitGroup() ? UnitId.GetGuid() : AttributeGroupId.Id;
}

eng::AssetAddress GemRarityInfo::GetIcon() const
{
    if (IsUnitGroup())
        return UnitId->ItemIcon();
    return ItemAttributeData.empty() ? eng::AssetAddress() : ItemAttributeData.front().Sid->MainIcon;
}

std::string GemRarityInfo::GetNumber() const
{
    if (ItemAttributeData.empty())
        return "";
    const auto& [attribute, value] = ItemAttributeData.front();
    return attribute->FormatData(attribute->GetDisplayPower(value), 1, {});
}

std::string GemRarityInfo::GetFullDescription(const LocalizedTermId& pattern) const
{
    const std::string unit = IsUnitGroup() ? UnitId->GetItemName() + ": " : std::string();
    const LocalizedTermId& used = pattern.HasValidTermId() ? pattern : m_GemDescription;
    if (used.HasValidTermId()) {
        std::vector<std::string> numbers;
        for (const ItemAttribute& attribute : ItemAttributeData)
            numbers.push_back(attribute.Sid->FormatData(attribute.Sid->GetDisplayPower(attribute.V), 1, {}));
        return unit + used.Fill(std::vector<eng::FormatValue>(numbers.begin(), numbers.end()));
    }
    std::string text;
    for (const ItemAttribute& attribute : ItemAttributeData)
        text += (text.empty() ? "" : ", ")
            + attribute.Sid->GetLongDescription(attribute.Sid->GetDisplayPower(attribute.V), 1);
    return unit + text;
}

void GemSetting::OnStart()
{
    for (size_t i = 0; i < m_RI.size(); ++i)
        for (size_t j = 0; j < i; ++j)
            if (m_RI[i].RId == m_RI[j].RId)
                throw eng::Error(eng::ErrorKind::InvalidData,
                    "Gem " + GetName() + " has duplicit Rarity setting " + m_RI[i].RId.ToString());
    for (const GemRarityInfo& info : m_RI)
        if (info.GetAttrGroupId() != m_RI.front().GetAttrGroupId()) // one sum tells them all
            eng::logError("Gem " + GetName() + " helps somebody else in " + info.RId.ToString());
}

std::vector<RaritySettingId> GemSetting::GetSupportedRarities() const
{
    std::vector<RaritySettingId> rarities;
    for (const GemRarityInfo& info : m_RI)
        if (info.EFR)
            rarities.push_back(info.RId);
    return rarities;
}

const GemRarityInfo& GemSetting::GetRarityInfo(const RaritySettingId& rarity) const
{
    for (const GemRarityInfo& info : m_RI)
        if (info.RId == rarity)
            return info;
    eng::logError(
        "Gem: " + GetName() + " cant find rarity " + rarity.ToString() + " settings. Should not a happen!");
    return m_RI.at(0);
}

} // namespace Corvane
