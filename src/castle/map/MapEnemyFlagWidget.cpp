#include "castle/campaign/StoryActs.h"
#include "castle/map/StoryMapField.h"
#include "engine/assets/Asset.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Shows on the map whose land the player fights for: the flag of the newest act.
class MapEnemyFlagWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(MapEnemyFlagWidget, ScreenWidget)
    StoryMapField* m_Field = nullptr;
    eng::Handle<eng::Object> m_Flag;

    void Initialize(IContext& context) override { m_Field = context.Services().Require<StoryMapField>(); }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        const StoryActSettingId act = Service<StoryActs>().GetHighestUnlockedAct(StageDifficulty::Common);
        if (act->EnemyFlagTemplate.isEmpty()) {
            eng::logError("MapEnemyFlagWidget: act " + act->GetName() + " has no enemy flag", this);
            co_return;
        }
        const eng::CancelToken life = eng::life(*this);
        co_await m_Field->LoadLands({act});
        const auto flag = co_await eng::load<eng::Object>(act->EnemyFlagTemplate, life);
        if (m_Flag)
            eng::destroy(m_Flag.get());
        m_Flag = &eng::copy(*flag, &m_Field->EnemyFlagRoot(act));
    }
};

} // namespace Corvane
