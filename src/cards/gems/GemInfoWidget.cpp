#include "cards/gems/GemInfoWidget.h"

#include "cards/CharacterInventoryService.h"
#include "cards/GemTexts.h"
#include "cards/estimates/BestGems.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "engine/text/Texts.h"
#include "inventory/items/GemInventory.h"

#include <algorithm>

namespace Corvane {

void GemInfoWidget::SetGem(int uid) const
{
    const GemInventoryItem* gem = Service<CharacterInventoryService>().GetGem(uid);
    if (!gem)
        return;
    if (m_Gem)
        m_Gem->SetGem(uid);
    m_GemName->SetText(GetGemName(Context(), *gem));
    std::string description = gem->GetSettings<GemSetting>()->GetFullDescription(gem->GetRarity());
    const std::string gain = DescribeGain(*gem);
    if (m_Gain)
        m_Gain->SetText(gain);
    else
        description += "\n" + gain;
    m_Description->SetText(description);
}

/// Of a loose one only what it has more than the gem that would make way for it; or why it would bring
/// nothing.
std::string GemInfoWidget::DescribeGain(const GemInventoryItem& gem) const
{
    const auto& gear = Service<CharacterInventoryService>();
    int power = CharacterInventoryService::GetScore(gem);
    const bool isWorn = std::ranges::count(gear.GetEquippedGems(gem.GetEquipSlot()), gem.ItemUID()) > 0;
    if (!isWorn) {
        const std::optional<int> socket = Service<BestGems>().FindSocket(gem);
        if (!socket)
            return gear.IsBetterGemEquipped(gem.ItemUID())
                ? eng::format(eng::translate("GEAR_HAS_BETTER"), GetGearName(Context(), gem))
                : eng::translate("GEAR_HAS_AS_GOOD");
        if (const GemInventoryItem* replaced = gear.GetGem(*socket))
            power -= CharacterInventoryService::GetScore(*replaced);
    }
    std::string gain = eng::format(eng::translate("GEM_ADDS_POWER"), power);
    if (const std::string change = Service<IUpgradeAdvisor>().DescribeGem(gem.ItemUID()); !change.empty())
        gain += " · " + change;
    return isWorn ? eng::format(eng::translate("GEM_BRINGS"), gain) : gain;
}

} // namespace Corvane
