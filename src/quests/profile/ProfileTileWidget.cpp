#include "quests/profile/ProfileTileWidget.h"

#include "cards/AvatarItemSettings.h"
#include "core/ui/ImageExtensions.h"

namespace Corvane {

void ProfileTileWidget::Show(
    ProfilePart part, const ItemSettingsID& item, ProfileLook look, const State& state)
{
    m_Item = item;
    look[part] = item;
    m_Look->Show(look);
    const bool isPortrait = part == ProfilePart::Icon || part == ProfilePart::AvatarFrame;
    m_Portrait->setActive(isPortrait);
    m_Banner->setActive(!isPortrait);

    const auto& settings = dynamic_cast<const AvatarItemSettings&>(*item.GetSettings());
    object().setName(settings.GetName());
    m_Faded->setAlpha(state.IsOwned || settings.m_IsBuyable ? 1 : m_FadedAlpha);
    m_SelectGroup->setActive(state.IsChosen);
    m_EquipGroup->setActive(state.IsWorn);
    m_NotifyGroup->setActive(state.IsNew);
    m_LockedGroup->setActive(!state.IsOwned && !settings.m_IsBuyable);
    m_BuyGroup->setActive(!state.IsOwned && settings.m_IsBuyable);
    if (settings.m_IsBuyable) {
        m_BuyCostText->SetText(std::to_string(settings.m_Price.Count));
        eng::detach(LoadSprite(m_BuyCurrencyImage, settings.m_Price.Sid->ItemIcon()));
    }
}

} // namespace Corvane
