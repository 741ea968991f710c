#include "battle/run/GameplayService.h"
#include "battle/run/IRunHost.h"
#include "battle/run/MatchData.h"
#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// What only some runs have: trophies to win.
class RunStakesWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(RunStakesWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_TrophyGroup);
    FIELD(eng::Handle<TextHandler>, m_Trophies);
    GameplayService* m_GameplayService = nullptr;

    void Initialize(IContext& context) override
    {
        m_GameplayService = context.Services().Require<GameplayService>();
    }
    void OnUpdate(float, bool) override
    {
        const MatchData* match = m_GameplayService->GetMatchData();
        const int trophies = match ? match->Host->GetTrophies(*match) : 0;
        m_TrophyGroup->setActive(trophies > 0);
        m_Trophies->SetText("+" + std::to_string(trophies));
    }
};

} // namespace Corvane
