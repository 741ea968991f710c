#include "engine/ui/Canvases.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/ScrollView.h"
#include "inventory/widgets/PricePart.h"
#include "offers/OfferBackdrop.h"
#include "offers/special/SpecialOfferService.h"
#include "quests/profile/ProfileLookWidget.h"
#include "shop/ShopCommonSetting.h"
#include "shop/screens/ShopProductWidget.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/TimerWidget.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// One product of an offer: for sale, bought already, or not yet to be had.
class OfferProductWidget final : public ScreenWidget {
    DESCRIBED(OfferProductWidget, ScreenWidget)
    FIELD(eng::Handle<ShopProductWidget>, m_Product); // without its own button
    FIELD(eng::Handle<PayButtonWidget>, m_BuyButton);
    FIELD(eng::Handle<eng::Object>, m_BoughtGroup); // these two may be none
    FIELD(eng::Handle<eng::Object>, m_LockedGroup);
    FIELD(std::vector<PricePart>, m_LockedPrice); // what it will cost, beside the lock
    FIELD(eng::Handle<eng::Object>, m_LookGroup); // the player in what it brings to wear; may be none
    FIELD(eng::Handle<ProfileLookWidget>, m_Look);

public:
    void Show(const SpecialOfferData& offer, size_t index)
    {
        const ShopProductSettingsId& product = offer.GetProducts()[index];
        const bool isBought = offer.IsProductBought(index), canBuy = offer.CanBuyProduct(index);
        m_Product->SetProduct(product);
        m_BuyButton->SetProduct(canBuy ? product : ShopProductSettingsId());
        if (m_BoughtGroup)
            m_BoughtGroup->setActive(isBought && !canBuy);
        if (m_LockedGroup)
            m_LockedGroup->setActive(!isBought && !canBuy);
        ShowPrice(m_LockedPrice, Service<IPurchaseService>().GetPriceLabels(product));
        if (m_LookGroup)
            ShowLook(product->GetRewards());
    }
    void StopSelling() { m_BuyButton->SetProduct({}); }

private:
    void ShowLook(const ItemList& rewards)
    {
        const auto& profile = Service<IUserProfileService>();
        ProfileLook look = profile.GetLook();
        bool isNew = false;
        for (const InventoryItemCreateData& reward : rewards)
            for (const ProfilePart part : AllProfileParts)
                if (std::ranges::count(profile.GetAll(part), reward.Sid) > 0) {
                    look[part] = reward.Sid;
                    isNew = true;
                }
        m_LookGroup->setActive(isNew);
        m_Look->Show(look);
        m_Look->ShowName(profile.GetPlayerName());
    }
};

/// Shows one special offer with its products. It closes when all that may be bought of it is.
class SpecialOfferScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(SpecialOfferScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_OfferName);
    FIELD(eng::Handle<OfferBackdrop>, m_Backdrop);
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget);
    FIELD(eng::Handle<TextHandler>, m_TimeText); // the same text: some offers only end with the game
    FIELD(eng::Handle<eng::ScrollView>, m_List);
    FIELD(eng::Handle<eng::ClipArea>, m_ListEdge);
    FIELD(eng::Handle<eng::Object>, m_Parent); // of the products, in the list
    FIELD(eng::Handle<OfferProductWidget>, m_ProductWidget); // what each of them is a copy of
    SpecialOfferSettingID m_OfferId;
    eng::DateTime m_End;

    void Initialize(IContext&) override
    {
        Messages::Subscribe(
            PurchaseMessages::PURCHASES_UPDATED_PRODUCT, {this, &SpecialOfferScreen::OnPurchase});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_OfferId = dataDelivery.Require<SpecialOfferToShow>()->Offer;
        m_OfferName->SetText(m_OfferId->OfferName.GetTranslation());
        const auto running = Service<SpecialOfferService>().FindRunningOffer(m_OfferId);
        return m_Backdrop->Show(
            m_OfferId->Stage, running ? running->GetPicture() : m_OfferId->GetPicture(-1));
    }
    void OnCleanUp(bool destroyed) override
    {
        if (!destroyed)
            Service<SpecialOfferService>().SetSeen(m_OfferId);
    }
    void OnShow(bool) override
    {
        Follow(OfferMessages::SPECIAL_OFFER_CHANGED, {this, &SpecialOfferScreen::Refresh});
        if (HasJustCome())
            m_List->setNormalisedPosition(eng::Axis::Vertical, 1);
    }

    void Refresh()
    {
        const auto offer = Service<SpecialOfferService>().FindRunningOffer(m_OfferId);
        if (!offer) {
            StopSelling();
            return;
        }
        m_End = offer->End();
        m_TimerWidget->SetEndTime(offer->IsTimed() ? offer->End() : eng::DateTime::min());
        if (!offer->IsTimed())
            m_TimeText->SetText(Settings<ShopCommonSetting>().SessionTimeText.GetTranslation());
        const std::vector<OfferProductWidget*> products = PopulateChildWidgets(
            *m_Parent, *m_ProductWidget, offer->GetProducts().size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < products.size(); ++i)
            products[i]->Show(*offer, i);
        eng::Canvases::current().layoutNow(m_List->content());
        m_ListEdge->setEnabled(m_List->visibleShare().y < 0.999f); // else tags may stand out of it
    }

    /// It was bought, or its time is up: then the player may go on reading.
    void StopSelling()
    {
        if (Service<ITimeService>().Now() < m_End)
            return Close();
        std::vector<OfferProductWidget*> products;
        m_Parent->below(products);
        for (OfferProductWidget* product : products)
            product->StopSelling();
    }

    void OnPurchase(const ShopProductSettingsId& product, const ShopProductPriceTier&, PurchaseStatus status)
    {
        if (!IsOnStack() || m_OfferId.IsEmpty() || status == PurchaseStatus::None)
            return;
        const auto offer = Service<SpecialOfferService>().FindRunningOffer(m_OfferId);
        if (!offer || std::ranges::count(offer->GetProducts(), product) == 0)
            return;
        const bool wasRepeatable = status == PurchaseStatus::Success
            && m_OfferId->BuyProductFlow == OfferProductsBuyFlow::BuyRepeatedly;
        if (wasRepeatable || offer->GetProducts().size() == 1)
            Close();
    }

    void Close() { eng::detach(Service<ISceneryService>().Close(m_OfferId->SceneryId)); }
};

} // namespace Corvane
