#pragma once

#include "abilities/attributes/AttributeSettings.h"
#include "abilities/attributes/ItemAttribute.h"
#include "inventory/InventoryItemCreateData.h"
#include "settings/SettingsCollection.h"

#include <algorithm>
#include <numeric>

namespace Corvane {

/// What the castle teaches the player's side. Skills start at level 0 and have no highest one.
class CastleSkillSetting final : public SettingObject {
    DESCRIBED(CastleSkillSetting, SettingObject)
public:
    FIELD(eng::AssetAddress, m_Icon);
    FIELD(int, m_UnlockLevel) = 0; // of the castle
    FIELD(LocalizedTermId, m_SkillName);
    FIELD(LocalizedTermId, m_SkillDescription); // {0}: what its attribute is worth
    FIELD(LocalizedTermId, m_ValueText); // the same in short, for its tile
    FIELD(eng::AssetAddress, m_ValueIcon); // ... beside it
    FIELD(Corvane::AttributeGroupId, AttributeGroupId); // whom it makes stronger
    FIELD(ItemAttribute, Attributes); // what its first level is worth
    FIELD(std::vector<double>,
        m_Steps); // how many times as much each level adds; the last one goes on, none: 1
    FIELD(ItemList, Price); // of each next level; the last one goes on

    ItemAttribute GetAttribute(int level) const
    {
        ItemAttribute attribute = Attributes;
        const int listed = std::clamp(level, 0, static_cast<int>(m_Steps.size()));
        attribute.V *= std::accumulate(m_Steps.begin(), m_Steps.begin() + listed, 0.)
            + (level - listed) * (m_Steps.empty() ? 1 : m_Steps.back());
        return attribute;
    }
    std::string Fill(const LocalizedTermId& text, int level) const
    {
        const AttributeSettings& attribute = *Attributes.Sid;
        return text.GetTranslationFormatted(
            attribute.FormatData(attribute.GetDisplayPower(GetAttribute(level).V), 1, {.OnlyValue = true}));
    }
    const InventoryItemCreateData& GetPrice(int level) const // throws without prices
    {
        return Price.at(
            static_cast<size_t>(std::clamp(level, 0, std::max(static_cast<int>(Price.size()) - 1, 0))));
    }
};

class CastleSkillSettingCollection final : public SettingsCollection<CastleSkillSetting> {
    DESCRIBED(CastleSkillSettingCollection, SettingsCollection<CastleSkillSetting>)
};

} // namespace Corvane
