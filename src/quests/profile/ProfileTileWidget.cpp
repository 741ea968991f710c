#include "quests/profile/ProfileTileWidget.h"

#include "cards/AvatarItemSettings.h"
#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"
#include "shop/IPurchaseService.h"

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
    if (settings.ItemRarity.IsEmpty() || settings.ItemRarity == m_PlainRarity)
        m_Face->setTones(m_PlainTones);
    else
        m_Face->setHue(settings.ItemRarity->Hue);
    object().setName(settings.GetName());
    const bool isSold = settings.m_IsBuyable || !settings.m_ShopProduct.IsEmpty();
    // On the player's own looks the time would seem to be theirs.
    const bool isOffered = !state.IsOwned && state.OfferEnd != eng::DateTime::min();
    m_Faded->setAlpha(state.IsOwned || isSold || isOffered ? 1 : m_FadedAlpha);
    m_SelectGroup->setActive(state.IsChosen);
    m_EquipGroup->setActive(state.IsWorn);
    m_NotifyGroup->setActive(state.IsNew);
    const bool isLent = !state.PassSign.isEmpty() && !state.IsWorn && !isSold && !isOffered;
    m_PassSign->object().setActive(isLent);
    if (isLent)
        eng::detach(LoadSprite(m_PassSign, state.PassSign));
    m_LockedGroup->setActive(!state.IsOwned && !isSold && !isOffered && !isLent);
    m_TimeLimitedGroup->setActive(isOffered);
    m_TimerWidget->SetEndTime(state.OfferEnd);
    m_BuyGroup->setActive(!state.IsOwned && isSold);
    if (!isSold)
        return;
    const IPurchaseService::PriceLabel price = settings.m_IsBuyable
        ? IPurchaseService::PriceLabel(settings.m_Price)
        : Service<IPurchaseService>().GetPriceLabel(settings.m_ShopProduct);
    m_BuyCostText->SetText(price.Text);
    eng::detach(LoadSprite(m_BuyCurrencyImage, price.Icon));
}

} // namespace Corvane
