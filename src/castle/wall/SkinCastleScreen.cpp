#include "castle/hub/CastleShowcase.h"
#include "castle/wall/CastleSkinService.h"
#include "castle/wall/SkinWidget.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/ScrollView.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// The looks of the castle, in front of it: the one that is worn, or only tried on, is seen at once.
class SkinCastleScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(SkinCastleScreen, SimpleScreen)
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<SkinWidget>, m_SkinTemplate);

    CastleSkinService* m_CastleSkinService = nullptr;
    IPurchaseService* m_PurchaseService = nullptr;
    CastleShowcase* m_Showcase = nullptr;
    std::vector<CastleSkinSettingsId> m_Skins;
    std::vector<SkinWidget*> m_Widgets; // one for each

    void Initialize(IContext& context) override
    {
        m_CastleSkinService = context.Services().Require<CastleSkinService>();
        m_PurchaseService = context.Services().Require<IPurchaseService>();
        m_Showcase = context.Services().Require<CastleShowcase>();
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_Skins = m_CastleSkinService->GetCastleSkinsData();
        m_Widgets
            = PopulateChildWidgets(*m_Content, *m_SkinTemplate, m_Skins.size(), Widgets(), Surplus::Hide);
        for (SkinWidget* widget : m_Widgets) {
            widget->BuyClicked.clear();
            widget->BuyClicked.add({this, &SkinCastleScreen::OnBuy});
            widget->EquipClicked.clear();
            widget->EquipClicked.add({this, &SkinCastleScreen::Equip});
            widget->PictureClicked.clear();
            widget->PictureClicked.add({this, &SkinCastleScreen::TryOn});
        }
        Refresh();
        return eng::finished();
    }
    void OnShow(bool) override
    {
        Follow(m_CastleSkinService->Changed, {this, &SkinCastleScreen::Refresh});
        eng::Canvases::current().layoutNow(m_ScrollRect->content());
        m_ScrollRect->setNormalisedPosition(eng::Axis::Horizontal, 0);
    }
    void OnBeforeHide(bool, bool) override
    {
        eng::detach(m_Showcase->ShowCastle(m_CastleSkinService->GetEquipped()->m_Template));
        for (const CastleSkinSettingsId& skin : m_Skins) // now the player has seen the new ones
            m_CastleSkinService->SetNotification(skin, false);
    }

    void Refresh()
    {
        for (size_t i = 0; i < m_Skins.size(); ++i)
            Refresh(*m_Widgets[i], m_Skins[i]);
    }

    void Refresh(SkinWidget& widget, const CastleSkinSettingsId& skin) const
    {
        const ShopProductSettingsId& product = skin->m_SkinShopProduct;
        widget.SetLook({skin->m_CastleIcon, skin->m_ElementSettingId, skin->m_CastleName.GetTranslation(),
            m_CastleSkinService->GetPowerDescription(skin)});
        widget.SetNew(m_CastleSkinService->HasNotification(skin));
        if (m_CastleSkinService->IsOwned(skin))
            widget.ShowOwned(m_CastleSkinService->IsEquipped(skin));
        else
            widget.ShowPrice(m_PurchaseService->GetPriceLabel(product),
                m_PurchaseService->CanBuyProduct(product).Tier != nullptr);
    }

    const CastleSkinSettingsId& SkinOf(const SkinWidget& widget) const
    {
        return m_Skins[static_cast<size_t>(std::ranges::find(m_Widgets, &widget) - m_Widgets.begin())];
    }

    void OnBuy(SkinWidget& widget) // the service tells when it is owned
    {
        eng::detach(m_PurchaseService->BuyShopProduct(SkinOf(widget)->m_SkinShopProduct));
    }

    void TryOn(SkinWidget& widget) { eng::detach(m_Showcase->ShowCastle(SkinOf(widget)->m_Template)); }
    void Equip(SkinWidget& widget) { m_CastleSkinService->SetEquipped(SkinOf(widget)); }
};

} // namespace Corvane
