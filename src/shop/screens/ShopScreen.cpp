#include "engine/tasks/Wait.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/ScrollView.h"
#include "shop/IShopService.h"
#include "shop/ShopCommonSetting.h"
#include "shop/screens/ShopGroupWidget.h"
#include "shop/screens/ShopProductWidget.h"
#include "ui/screens/IShowsThings.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// Everything that the game sells, one group below the other. Who was led here sees the right one, and mostly
/// a way back in place of the tabs.
class ShopScreen final : public SimpleScreen, public IShowsThings {
    DESCRIBED(ShopScreen, SimpleScreen)
    FIELD(eng::Handle<eng::ScrollView>, m_ResourcesScroll);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_OnlyBackAction);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_AllActions);
    std::optional<ShopVisit> m_Arrival; // until it is shown

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto* visit = dataDelivery.Get<ShopVisit>();
        m_Arrival = visit ? *visit : ShopVisit();
        if (object().isActive()) // whoever came by a tab keeps the tabs
            return eng::finished();
        const bool onlyBack = visit && visit->OnlyBackAction;
        for (const eng::Handle<eng::Object>& part : m_OnlyBackAction)
            part->setActive(onlyBack);
        for (const eng::Handle<eng::Object>& part : m_AllActions)
            part->setActive(!onlyBack);
        return eng::finished();
    }

    void OnShow(bool) override { eng::detach(LoadFromDataDelivery()); }

    eng::Task<> LoadFromDataDelivery()
    {
        for (int frame = 0; frame < 2; ++frame) // until the groups are laid out
            co_await eng::nextFrame(eng::life(*this));
        if (const std::optional<ShopVisit> arrival = std::exchange(m_Arrival, std::nullopt))
            ShowGoods(*arrival);
    }

    eng::Task<eng::Handle<eng::Object>> ShowThing(eng::Guid product) override
    {
        const eng::Handle<ShopScreen> self(this);
        co_await eng::until([self] { return !self || !self->m_Arrival; });
        std::vector<ShopProductWidget*> tiles;
        if (self)
            m_ResourcesScroll->content()->object().below(tiles);
        const auto tile = std::ranges::find_if(tiles, [&](const ShopProductWidget* widget) {
            return widget->GetProductSettingsId().GetGuid() == product;
        });
        if (tile == tiles.end())
            co_return nullptr;
        m_ResourcesScroll->setNormalisedPosition(
            m_ResourcesScroll->positionCentredOn(eng::Rectangle::require((*tile)->object())));
        eng::Canvases::current().layoutNow(m_ResourcesScroll->content());
        const auto* price = (*tile)->object().below<PayButtonWidget>();
        co_return price ? &price->object() : &(*tile)->object();
    }

    void ShowGoods(const ShopVisit& visit)
    {
        const ShopProductSettingsId product = visit.Item.IsEmpty()
            ? visit.Product
            : Settings<ShopCommonSetting>().GetSuggestedProduct(visit.Item);
        std::vector<ShopGroupWidget*> groups;
        m_ResourcesScroll->content()->object().below(groups);
        const auto wanted = std::ranges::find_if(
            groups, [&](const ShopGroupWidget* group) { return group->Sells(product); });
        if (wanted == groups.end())
            m_ResourcesScroll->setNormalisedPosition(eng::Axis::Vertical, 1);
        else
            m_ResourcesScroll->setNormalisedPosition(
                m_ResourcesScroll->positionCentredOn(eng::Rectangle::require((*wanted)->object())));
    }
};

} // namespace Corvane
