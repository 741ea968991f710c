#include "battle/run/GameplayService.h"
#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// What the player would keep if he left the battle now.
class LootInStageWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(LootInStageWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<ItemSlotWidget>, m_Slot);
    FIELD(eng::Handle<eng::Object>, m_EmptyGroup); // while it's nothing
    IContext* m_Context = nullptr;

    void Initialize(IContext& context) override { m_Context = &context; }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        const DependencyLocator& services = m_Context->Services();
        const auto* waves = services.Require<EnemySpawnService>();
        const auto count = static_cast<float>(std::max(waves->GetMaxWaveNumber(), 1));
        if (const MatchData* match = services.Require<GameplayService>()->GetMatchData())
            Show(match->Host->GetLoot(*match), static_cast<float>(waves->GetWaveIndex()) / count);
        return eng::finished();
    }

    void Show(const RewardPreview& rewards, float share)
    {
        bool isEmpty = true;
        const auto slots
            = PopulateChildWidgets(*m_Content, *m_Slot, rewards.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < slots.size(); ++i) {
            const int count = eng::nearestInt(static_cast<float>(rewards[i].ItemCount) * share);
            slots[i]->object().setActive(count > 0);
            slots[i]->SetPreview(rewards[i]);
            slots[i]->SetCount(count);
            isEmpty = isEmpty && count <= 0;
        }
        m_EmptyGroup->setActive(isEmpty);
    }
};

} // namespace Corvane
