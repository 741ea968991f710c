#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/screens/BonusAbilityItemWidget.h"
#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

/// All cards that the run has taken, each once. Any screen over a battle may hold it.
class BonusAbilityActiveItemsWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(BonusAbilityActiveItemsWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_ContentRoot);
    FIELD(eng::Handle<BonusAbilityItemWidget>, m_ItemTemplate);
    BonusAbilityService* m_BonusAbilityService = nullptr;

    void Initialize(IContext& context) override
    {
        m_BonusAbilityService = context.Services().Get<BonusAbilityService>();
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        BonusAbilities cards;
        if (m_BonusAbilityService)
            for (const BonusAbilitySettingId& card : m_BonusAbilityService->GetRolledBonusAbilities())
                if (std::ranges::find(cards, card) == cards.end())
                    cards.push_back(card);
        const auto items
            = PopulateChildWidgets(*m_ContentRoot, *m_ItemTemplate, cards.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < items.size(); ++i)
            items[i]->SetBonusAbility(*cards[i].operator->());
        return eng::finished();
    }
};

} // namespace Corvane
