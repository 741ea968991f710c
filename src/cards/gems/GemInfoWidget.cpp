#include "cards/gems/GemInfoWidget.h"

#include "cards/CharacterInventoryService.h"
#include "cards/GemTexts.h"
#include "cards/IUpgradeAdvisor.h"
#include "inventory/items/GemInventory.h"

namespace Corvane {

void GemInfoWidget::SetGem(int uid) const
{
    const GemInventoryItem* gem = Service<CharacterInventoryService>().GetGem(uid);
    if (!gem)
        return;
    m_Gem->SetGem(uid);
    m_GemName->SetText(GetGemName(Context(), *gem));
    std::string description = gem->GetSettings<GemSetting>()->GetFullDescription(gem->GetRarity());
    const std::string gain = Service<IUpgradeAdvisor>().DescribeGem(uid);
    if (m_Gain)
        m_Gain->SetText(gain);
    else if (!gain.empty())
        description += "\n" + gain;
    m_Description->SetText(description);
}

} // namespace Corvane
