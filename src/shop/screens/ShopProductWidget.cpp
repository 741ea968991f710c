#include "shop/screens/ShopProductWidget.h"

#include "cards/BaseUnitSetting.h"
#include "cards/ICardService.h"
#include "core/ui/ImageExtensions.h"
#include "engine/text/PlayerFormat.h"
#include "framework/IContext.h"
#include "inventory/RaritySetting.h"
#include "shop/ProductDelivery.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"

namespace Corvane {

namespace {

void SetActive(const eng::Handle<eng::Object>& part, bool active)
{
    if (part)
        part->setActive(active);
}

void SetText(const eng::Handle<TextHandler>& part, const std::string& text)
{
    if (part)
        part->SetText(text);
}

/// A single thing knows best what it is for and, if it's a chest, what it can hold.
TooltipScreenSceneryData Describe(
    const ItemList& rewards, const std::string& name, const std::string& description)
{
    if (rewards.size() == 1 && dynamic_cast<const IItemDescription*>(&*rewards.front().Sid))
        return TooltipScreenSceneryData::Of(rewards.front());
    TooltipScreenSceneryData told;
    told.Title = name;
    told.Text = description;
    told.Rewards = rewards;
    return told;
}

} // namespace

void ShopProductWidget::Initialize(IContext& context)
{
    m_Context = &context;
    m_PurchaseService = context.Services().Require<IPurchaseService>();
}

void ShopProductWidget::SetProduct(const ShopProductSettingsId& product, const ProductUse& use)
{
    m_ShopProductSettingsId = product;
    const ShopProductSettings& settings = *product;
    const ItemList rewards = use.Items.empty() ? settings.GetRewards() : use.Items;
    eng::detach(LoadSprite(m_Icon, use.Icon.isEmpty() ? settings.GetPicture(rewards) : use.Icon));
    if (m_Frame && !rewards.empty() && rewards.front().Sid->GetItemRarity().IsValid())
        m_Frame->setHue(rewards.front().Sid->GetItemRarity()->Hue);
    const std::string name = use.Name.empty() ? settings.ProductName.GetTranslation() : use.Name;
    SetText(m_ProductName, name);
    const std::string description = !use.Description.empty() ? use.Description
        : settings.HasDescription                            ? settings.Description.GetTranslation()
                                                             : "";
    SetText(m_DescriptionText, description);
    SetActive(m_DescriptionGroup, !description.empty());
    m_Told = Describe(rewards, name, description);
    const int count = settings.GetRewardCount().y;
    SetText(m_ItemCountText, count > 1 || !m_ProductName ? FlyOverDamageFormatter::Format(count) : "");
    if (m_ShopRewards)
        m_ShopRewards->LoadRewards(rewards);

    SetActive(m_SmartChoice, settings.ShowSmartChoice);
    SetText(m_SmartChoiceText, settings.m_SmartChoiceText.GetTranslation());
    SetActive(m_BestSeller, settings.ShowBestSeller);
    SetActive(m_BestValue, settings.ShowBestValue);
    SetActive(m_PriceOffPercentageGO, settings.ShowPriceOffPercentage);
    SetText(m_PriceOffPercentageText,
        eng::percentForPlayer(eng::formatForPlayer("-{0}", settings.PriceOffPercentage)));
    if (m_OriginalPriceText) {
        m_OriginalPriceText->object().setActive(settings.ShowPriceDiscount);
        m_OriginalPriceText->SetText(eng::formatForPlayer("{0:0.##}", settings.OriginalPrice));
    }
    UpdateStatus();
}

void ShopProductWidget::HideBestValue()
{
    SetActive(m_BestValue, false);
}

void ShopProductWidget::UpdateStatus()
{
    if (m_ShopProductSettingsId.IsEmpty())
        return;
    m_Changes = m_PurchaseService->CountChanges();
    const bool isBought = OwnsForGood(*m_Context, *m_ShopProductSettingsId);
    SetActive(m_BoughtGroup, isBought);
    const std::string locked = m_LockedText ? GetLockedText() : "";
    SetText(m_LockedText, locked);
    if (m_BuyButton)
        m_BuyButton->SetProduct(
            isBought || !locked.empty() ? ShopProductSettingsId() : m_ShopProductSettingsId);
    m_TimesToUnlock = m_PurchaseService->GetNumberOfPriceTiers(m_ShopProductSettingsId);
    const int left = std::max(m_TimesToUnlock.Count - m_TimesToUnlock.Bought, 0);
    const bool isSoldOut = m_TimesToUnlock.Count > 0 && left == 0;
    SetActive(m_NumberOfTimesGO, m_TimesToUnlock.Count > 1 && !isSoldOut);
    if (m_NumberOfTimes)
        m_NumberOfTimes->SetText(m_NumberOfTimesFormat.GetTranslationFormatted(left, m_TimesToUnlock.Count));
    for (const eng::Handle<eng::Object>& part : m_ShowIfOnTimer)
        SetActive(part, isSoldOut);
    const ShopProductPriceTier* tier = m_PurchaseService->CanBuyProduct(m_ShopProductSettingsId).Tier;
    SetActive(m_Notification, tier && tier->m_IsAnnounced);
}

std::string ShopProductWidget::GetLockedText() const
{
    for (const InventoryItemCreateData& reward : m_ShopProductSettingsId->GetRewards())
        if (const auto* unit = dynamic_cast<const BaseUnitSetting*>(&*reward.Sid))
            return m_Context->Service<ICardService>().IsUnlocked(UnitSettingId(*unit))
                ? ""
                : unit->m_LockedText.GetTranslationFormatted(unit->m_UnlockLevel);
    return "";
}

void ShopProductWidget::OnUpdate(float, bool)
{
    if (m_ShopProductSettingsId.IsEmpty())
        return;
    const int bought = m_PurchaseService->GetNumberOfPriceTiers(m_ShopProductSettingsId).Bought;
    const bool hasBegunAnew = bought != m_TimesToUnlock.Bought; // its prices
    if (hasBegunAnew || m_Changes != m_PurchaseService->CountChanges())
        UpdateStatus();
}

} // namespace Corvane
