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
    const std::string gain = Service<IUpgradeAdvisor>().DescribeGem(uid);
    m_Description->SetText(gem->GetSettings<GemSetting>()->GetFullDescription(gem->GetRarity())
        + (gain.empty() ? "" : "\n" + gain));
}

} // namespace Corvane
