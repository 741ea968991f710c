#include "battle/run/GameplayService.h"
#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "core/ui/TextHandler.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// What the player would keep if he left the battle now; a touch tells what a victory brings.
class LootInStageWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(LootInStageWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<ItemSlotWidget>, m_Slot);
    FIELD(eng::Handle<eng::Object>, m_EmptyGroup); // while it's nothing
    FIELD(eng::Handle<GuiButton>, m_WinRewardsButton);
    FIELD(eng::Handle<TextHandler>, m_Title);
    FIELD(LocalizedTermId, m_NowText);
    FIELD(LocalizedTermId, m_VictoryText);
    bool m_ShowsVictory = false;

    void Initialize(IContext&) override
    {
        m_WinRewardsButton->SetListener({this, &LootInStageWidget::OnWinRewardsButton});
    }

    void OnWinRewardsButton()
    {
        m_ShowsVictory = !m_ShowsVictory;
        Refresh();
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_ShowsVictory = false;
        if (const MatchData* match = Service<GameplayService>().GetMatchData())
            m_WinRewardsButton->object().setActive(!match->Host->GetLoot(*match, 1).empty());
        Refresh();
        return eng::finished();
    }

    void Refresh()
    {
        const auto& waves = Service<EnemySpawnService>();
        const auto count = static_cast<float>(std::max(waves.GetMaxWaveNumber(), 1));
        const float completion = m_ShowsVictory ? 1 : static_cast<float>(waves.GetWaveIndex()) / count;
        std::string price;
        if (const MatchData* match = Service<GameplayService>().GetMatchData()) {
            Show(MergePreviewsByIcon(match->Host->GetLoot(*match, completion)));
            price = match->Host->GetPriceOfLeaving(*match);
        }
        m_Title->SetText(m_ShowsVictory ? m_VictoryText.GetTranslation()
                : price.empty()         ? m_NowText.GetTranslation()
                                        : price);
    }

    static RewardPreview MergePreviewsByIcon(const RewardPreview& rewards)
    {
        RewardPreview merged;
        for (const RewardItemPreview& reward : rewards) {
            const auto same = std::ranges::find(merged, reward.ItemIcon, &RewardItemPreview::ItemIcon);
            if (same == merged.end()) {
                merged.push_back(reward);
                continue;
            }
            same->ItemCount += reward.ItemCount;
            same->Least += reward.Least;
        }
        return merged;
    }

    void Show(const RewardPreview& rewards)
    {
        const auto slots
            = PopulateChildWidgets(*m_Content, *m_Slot, rewards.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < slots.size(); ++i)
            slots[i]->SetPreview(rewards[i]);
        m_EmptyGroup->setActive(rewards.empty());
    }
};

} // namespace Corvane
