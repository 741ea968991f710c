#include "abilities/bonus/BonusDetails.h"
#include "abilities/bonus/HeroCardLookupService.h"
#include "cards/CardUpgradeService.h"
#include "cards/screens/UpgradeCardsDetailWidget.h"
#include "cards/screens/UpgradeResourcesWidget.h"
#include "engine/tasks/Time.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/LayoutGroups.h"
#include "framework/IContext.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// The cards of one unit, each beside all that it can become. The one in the middle can be made better.
class UpgradeCardsDetailScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(UpgradeCardsDetailScreen, SimpleScreen)
    FIELD(eng::Handle<UpgradeCardsDetailWidget>, m_RowTemplate);
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(
        eng::Handle<eng::LayoutGroup>, m_Layout); // of the rows; its ends let the outer ones reach the middle
    FIELD(float, m_SnapVelocityThreshold) = 100; // units a second: slower lists come to rest at a row
    FIELD(float, m_SnapSpeed) = 12; // of the way that is left, a second
    FIELD(float, m_UnfocusedRowAlpha) = 0.05f;
    FIELD(eng::Handle<TextHandler>, m_AvailableCount);
    FIELD(LocalizedTermId, m_AvailableText); // {0}: cards that can be made better now
    FIELD(eng::Handle<UpgradeResourcesWidget>, m_Resources);
    FIELD(eng::Handle<TextHandler>, m_Rise); // what that one's price brings
    FIELD(eng::Handle<PriceListWidget>, m_UpgradeCost);
    FIELD(eng::Handle<GuiButton>, m_UpgradeButton);
    FIELD(eng::Handle<GuiButton>, m_ChainButton); // of cards that others open, or that open others
    FIELD(ScenerySettingId, m_ChainPreviewScenery);

    std::vector<SettingsID<BonusAbilityAttributes>> m_Cards; // of the unit
    std::vector<UpgradeCardsDetailWidget*> m_Rows; // one for each
    size_t m_Selected = 0;
    float m_SeenHeight = 0; // of the list when its ends were made
    bool m_IsLed = false; // to a row that was tapped: others on the way aren't chosen

    void Initialize(IContext&) override
    {
        m_UpgradeButton->SetListener({this, &UpgradeCardsDetailScreen::OnUpgrade});
        m_UpgradeCost->Changed.add({this, &UpgradeCardsDetailScreen::Refresh});
        m_ChainButton->SetListener({this, &UpgradeCardsDetailScreen::OpenChain});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const BonusAbilitySettingId& card = dataDelivery.Require<ShownBonusAbility>()->Card;
        m_Cards = Service<CardUpgradeService>().GetCards(card->GetUnit());
        m_Rows = PopulateChildWidgets(
            m_Layout->object(), *m_RowTemplate, m_Cards.size(), Widgets(), Surplus::Hide);
        for (UpgradeCardsDetailWidget* row : m_Rows) {
            row->Clicked.clear();
            row->Clicked.add({this, &UpgradeCardsDetailScreen::OnRowClicked});
        }
        m_Selected = 0;
        for (size_t i = 0; i < m_Cards.size(); ++i)
            if (m_Cards[i].GetGuid() == card.GetGuid())
                m_Selected = i;
        m_SeenHeight = 0;
        return eng::finished();
    }

    void OnShow(bool) override
    {
        Follow(Service<CardUpgradeService>().Changed, {this, &UpgradeCardsDetailScreen::Refresh});
        CentreSelected();
    }

    void Refresh()
    {
        if (m_Cards.empty())
            return; // nobody said whose
        const auto& upgrades = Service<CardUpgradeService>();
        for (size_t i = 0; i < m_Rows.size(); ++i)
            m_Rows[i]->SetData(m_Cards[i], i == m_Selected);
        m_AvailableCount->SetText(m_AvailableText.GetTranslationFormatted(
            std::ranges::count_if(m_Cards, [&](const auto& card) { return upgrades.CanUpgrade(*card); })));
        const BonusAbilityAttributes& card = *m_Cards.at(m_Selected);
        m_Resources->Show(card.m_Unit);
        m_Rise->SetText(upgrades.IsUnlocked(card) ? upgrades.DescribeNextTier(card) : "");
        const ItemList price = upgrades.IsUnlocked(card) ? upgrades.GetPrice(card) : ItemList();
        m_UpgradeCost->SetPrice(price);
        m_UpgradeButton->object().setActive(!price.empty());
        m_UpgradeButton->setInteractable(upgrades.CanUpgrade(card));
        m_ChainButton->object().setActive(
            Service<HeroCardLookupService>().GetUnlockType(card) != CardUnlockType::None);
    }

    void Select(size_t row)
    {
        m_Selected = row;
        Refresh();
    }

    void OnRowClicked(UpgradeCardsDetailWidget& row)
    {
        Select(static_cast<size_t>(std::ranges::find(m_Rows, &row) - m_Rows.begin()));
        m_ScrollRect->stop();
        m_IsLed = true;
    }

    // --- the row in the middle

    const eng::Rectangle& Row(size_t row) const { return eng::Rectangle::require(m_Rows[row]->object()); }

    /// How much of it lies in the middle of the list, where one row has room.
    float Overlap(size_t row) const
    {
        const eng::Rectangle &view = m_ScrollRect->viewport(), &place = Row(row);
        const eng::Vec3 middle
            = view.object().toLocal(place.object().toWorld(eng::Vec3(place.area().centre(), 0)));
        return std::clamp(1 - std::abs(middle.y - view.area().centre().y) / place.size().y, 0.f, 1.f);
    }

    void CentreSelected()
    {
        if (m_Rows.empty())
            return;
        constexpr float LeastEnd = 24;
        m_SeenHeight = m_ScrollRect->viewport().size().y;
        const float end = std::max(LeastEnd, (m_SeenHeight - Row(m_Selected).size().y) / 2);
        m_Layout->setPadding({0, end, 0, end});
        eng::Canvases::current().layoutNow(m_ScrollRect->content());
        m_ScrollRect->setNormalisedPosition(m_ScrollRect->positionCentredOn(Row(m_Selected)));
        ShowFocus();
    }

    void ShowFocus() const
    {
        for (size_t i = 0; i < m_Rows.size(); ++i)
            m_Rows[i]->SetFocus(Overlap(i), m_UnfocusedRowAlpha);
    }

    void OnUpdate(float, bool isOnTop) override
    {
        if (!isOnTop || m_Rows.empty())
            return;
        if (m_SeenHeight != m_ScrollRect->viewport().size().y)
            CentreSelected();
        m_IsLed &= !m_ScrollRect->isDragged();
        for (size_t i = 0; i < m_Rows.size(); ++i)
            if (!m_IsLed && i != m_Selected && Overlap(i) > 0.5f)
                Select(i);
        if (!m_ScrollRect->isDragged() && std::abs(m_ScrollRect->velocity().y) <= m_SnapVelocityThreshold)
            Snap();
        ShowFocus();
    }

    void Snap()
    {
        const float now = m_ScrollRect->normalisedPosition().y,
                    wanted = m_ScrollRect->positionCentredOn(Row(m_Selected)).y,
                    hidden = m_ScrollRect->content()->size().y - m_ScrollRect->viewport().size().y;
        const bool isThere = std::abs(wanted - now) * std::max(hidden, 0.f) < 0.5f;
        m_IsLed &= !isThere;
        if (now != wanted)
            m_ScrollRect->setNormalisedPosition(eng::Axis::Vertical,
                isThere ? wanted : std::lerp(wanted, now, std::exp(-m_SnapSpeed * eng::realFrameTime())));
    }

    // --- what the player does

    void OnUpgrade() { m_UpgradeCost->Pay({this, &UpgradeCardsDetailScreen::Upgrade}); }
    void Upgrade()
    {
        if (Service<CardUpgradeService>().Upgrade(*m_Cards.at(m_Selected)))
            m_Rows.at(m_Selected)->PlayUpgrade();
    }

    void OpenChain()
    {
        Service<ISceneryService>().Show(m_ChainPreviewScenery, {ShownBonusAbility(*m_Cards.at(m_Selected))});
    }
};

} // namespace Corvane
