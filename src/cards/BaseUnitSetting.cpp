#include "cards/BaseUnitSetting.h"

namespace Corvane {

std::string Talent::GetDescription() const
{
    if (Description.HasValidTermId())
        return Description.GetTranslation();
    std::string text;
    for (const ItemAttribute& attribute : Attributes) {
        if (!text.empty())
            text += "\n";
        text += AttributeLabelOverride.empty()
            ? attribute.Sid->GetDescription(attribute.V, UnlockLevel)
            : AttributeLabelOverride + " " + attribute.Sid->FormatData(attribute.V, UnlockLevel, {});
    }
    return text;
}

const UpgradePriceData* BaseUnitSetting::GetPriceData(int level) const
{
    if (m_UpgradePriceData.empty())
        return nullptr;
    const int last = static_cast<int>(m_UpgradePriceData.size()) - 1;
    return &m_UpgradePriceData[static_cast<size_t>(std::clamp(level - 1, 0, last))];
}

} // namespace Corvane
