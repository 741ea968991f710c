#include "inventory/widgets/PriceListWidget.h"

#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"
#include "inventory/widgets/LackingItem.h"
#include "shop/IPurchaseService.h"
#include "shop/ShopCommonSetting.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/widgets/SpendingButton.h"

#include <algorithm>

namespace Corvane {

namespace {

bool CostsMore(const ItemList& price, const ItemList& than)
{
    return std::ranges::any_of(price, [&](const InventoryItemCreateData& part) {
        return std::ranges::none_of(than, [&](const InventoryItemCreateData& other) {
            return other.Sid == part.Sid && other.Count >= part.Count;
        });
    });
}

} // namespace

void PriceWidget::Initialize(IContext& context)
{
    m_ShopCommonSetting = context.Settings().Require<ShopCommonSetting>();
    if (m_ShopButton)
        m_ShopButton->SetListener({this, &PriceWidget::OpenShop});
}

void PriceWidget::SetPrice(const InventoryItemCreateData& price)
{
    using FlyOverDamageFormatter::Format;
    const int owned = Service<IInventoryController>().GetItemsCountByID(price.Sid);
    const bool showsOwned = m_ShowsOwned && price.Sid != m_CountedAtTop;
    std::string text = (showsOwned ? Format(owned) + "/" : "") + Format(price.Count);
    if (owned < price.Count) // by a tag: the label's own colour goes when its button is disabled
        text = "<color=" + m_LackingColour.toText() + ">" + text + "</color>";
    m_Text->SetText(text);
    m_Item = price.Sid;
    if (m_ShopButton)
        m_ShopButton->object().setActive(
            owned < price.Count && !m_ShopCommonSetting->GetSuggestedProduct(price.Sid).IsEmpty());
    eng::detach(LoadSprite(m_Icon, price.Sid->ItemIcon()));
}

void PriceListWidget::Initialize(IContext&)
{
    if (!m_PayButton)
        return;
    m_PayButton->object().getOrAdd<SpendingButton>();
    m_PayButton->Refused.add({this, &PriceListWidget::OnRefused});
}

void PriceListWidget::OnRefused()
{
    const InventoryItemCreateData lacking = m_AlsoLacking.Sid.IsEmpty()
        ? Service<IInventoryController>().GetMissingItem(m_Price)
        : m_AlsoLacking;
    if (!lacking.Sid.IsEmpty()) // otherwise the screen knows another reason
        LeadToMore(Context(), lacking, object());
}

void PriceListWidget::SetPrice(ItemList price, const InventoryItemCreateData& alsoLacking)
{
    m_AlsoLacking = alsoLacking;
    std::erase_if(price, [](const InventoryItemCreateData& part) { return part.Count < 1; });
    m_Price = std::move(price);
    Refresh();
}

/// The player may come back with more.
void PriceListWidget::OnShow(bool)
{
    Follow(InventoryMessages::ITEM_CHANGE, {this, &PriceListWidget::OnItemsChanged});
}

void PriceListWidget::OnItemsChanged()
{
    Refresh();
    Changed.tell();
}

void PriceListWidget::Refresh()
{
    object().setActive(!m_Price.empty());
    if (m_Price.empty())
        return;
    const std::vector<PriceWidget*> parts
        = PopulateChildWidgets(*m_Content, *m_Template, m_Price.size(), Widgets(), Surplus::Hide);
    for (size_t i = 0; i < m_Price.size(); ++i)
        parts[i]->SetPrice(m_Price[i]);
}

void PriceListWidget::Pay(const eng::Callback<>& pay)
{
    if (Service<IInventoryController>().HasEnoughItems(m_Price))
        eng::detach(AskAndPay(pay));
    else
        OnRefused();
}

eng::Task<> PriceListWidget::AskAndPay(eng::Callback<> pay)
{
    const eng::Handle<PriceListWidget> self(this);
    const ItemList asked = m_Price;
    const auto& purchases = Service<IPurchaseService>();
    const bool wantsQuestion = !m_ShowsOutcome || purchases.IsConfirmationWanted({}), // for whatever it is
        isSure
        = !wantsQuestion || co_await purchases.Confirm(asked, m_What.GetTranslation(), Question::AsChosen);
    if (!isSure || !self.exists() || pay.isGone())
        co_return;
    if (CostsMore(m_Price, asked)) // it rose while the player thought about it
        Pay(pay);
    else
        pay();
}

} // namespace Corvane
