#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/screens/BonusAbilityItemWidget.h"
#include "abilities/bonus/screens/SpawnedCardsWidget.h"
#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

/// All cards that the run has taken, each once. A tap on a unit leaves only those that make it better,
/// another one brings back the others. Any screen over a battle may hold it.
class BonusAbilityActiveItemsWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(BonusAbilityActiveItemsWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_ContentRoot);
    FIELD(eng::Handle<BonusAbilityItemWidget>, m_ItemTemplate);
    FIELD(std::vector<eng::Handle<SpawnCardWidget>>, m_Filters); // the units; may be none
    FIELD(eng::Handle<eng::Object>, m_NothingGroup); // for a unit that no card has made better
    BonusAbilityService* m_BonusAbilityService = nullptr;
    eng::Handle<SpawnCardWidget> m_Selected;

    void Initialize(IContext& context) override
    {
        m_BonusAbilityService = context.Services().Get<BonusAbilityService>();
        for (const eng::Handle<SpawnCardWidget>& filter : m_Filters)
            filter->Clicked.add({this, &BonusAbilityActiveItemsWidget::OnFilterClicked});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        Select(nullptr);
        return eng::finished();
    }

    void OnFilterClicked(SpawnCardWidget& filter)
    {
        if (filter.GetCard())
            Select(m_Selected == &filter ? nullptr : &filter);
    }

    void Select(SpawnCardWidget* selected)
    {
        m_Selected = selected;
        for (const eng::Handle<SpawnCardWidget>& filter : m_Filters)
            filter->SetSelected(filter == selected);

        BonusAbilities cards;
        const auto add = [&](const BonusAbilitySettingId& card) {
            const bool fits = !selected
                || (OwnerOf(*card) == OwnerOf(*selected->GetCard())
                    && card->GetSettingType() != BonusAbilitySettingType::SpawnUnit);
            if (fits && std::ranges::find(cards, card) == cards.end())
                cards.push_back(card);
        };
        if (m_BonusAbilityService)
            std::ranges::for_each(m_BonusAbilityService->GetRolledBonusAbilities(), add);
        const auto items
            = PopulateChildWidgets(*m_ContentRoot, *m_ItemTemplate, cards.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < items.size(); ++i)
            items[i]->SetBonusAbility(*cards[i]);
        m_NothingGroup->setActive(cards.empty());
    }
};

} // namespace Corvane
