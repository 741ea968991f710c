#include "battle/hud/StageInfoEnemyWidget.h"
#include "battle/run/GameplayService.h"
#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "castle/campaign/StageSetting.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenHelpers.h"

namespace Corvane {

/// The faces of those who come in this stage, in the order of their coming.
class EnemiesInStageWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(EnemiesInStageWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_EnemiesContent);
    FIELD(eng::Handle<StageInfoEnemyWidget>, m_Original); // the first child of the content
    FIELD(eng::Handle<eng::Object>, m_Title); // only above somebody
    FIELD(size_t, m_Most) = 0; // that there is room for; 0: for all
    FIELD(eng::Handle<TextHandler>, m_More); // how many others come

    GameplayService* m_GameplayService = nullptr;

    void Initialize(IContext& context) override
    {
        m_GameplayService = context.Services().Get<GameplayService>(); // none outside of battles
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        const MatchData* match = m_GameplayService ? m_GameplayService->GetMatchData() : nullptr;
        const std::vector<EnemySettingId> enemies
            = match && match->StageId.IsValid() ? GetEnemies(*match) : std::vector<EnemySettingId>();
        const size_t shown = m_Most > 0 ? std::min(m_Most, enemies.size()) : enemies.size();
        const std::vector<StageInfoEnemyWidget*> widgets
            = PopulateChildWidgets(*m_EnemiesContent, *m_Original, shown, Widgets(), Surplus::Destroy);
        for (size_t i = 0; i < shown; ++i)
            widgets[i]->SetEnemy(enemies[i]);
        m_More->SetText(shown < enemies.size() ? "+" + std::to_string(enemies.size() - shown) : "");
        m_Title->setActive(!enemies.empty());
        return eng::finished();
    }

    static std::vector<EnemySettingId> GetEnemies(const MatchData& match)
    {
        std::vector<EnemySettingId> enemies = match.StageId->GetUniqueEnemiesForUI();
        for (const ExtraSpawn& extra : match.Host->GetExtraEnemies(match))
            if (std::ranges::find(enemies, extra.EnemyId) == enemies.end())
                enemies.push_back(extra.EnemyId);
        return enemies;
    }
};

} // namespace Corvane
