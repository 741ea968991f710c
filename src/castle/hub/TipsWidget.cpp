#include "castle/campaign/CastleService.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Offers tips while they are useful: between the victories in two stages.
class TipsWidget final : public ScreenWidget {
    DESCRIBED(TipsWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(StageSettingId, m_ShowStageId);
    FIELD(StageSettingId, m_HideStageId);

    void OnShow(bool) override
    {
        m_Content->setActive(Service<CastleService>().IsStageCleared(m_ShowStageId, StageDifficulty::Common)
            && !Service<CastleService>().IsStageCleared(m_HideStageId, StageDifficulty::Common));
    }
};

} // namespace Corvane
