#include "castle/campaign/CastleService.h"
#include "framework/IContext.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Offers tips while they are useful: between the victories in two stages.
class TipsWidget final : public ScreenWidget, public IStarteableWithContext {
    DESCRIBED(TipsWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(StageSettingId, m_ShowStageId);
    FIELD(StageSettingId, m_HideStageId);
    const CastleService* m_CastleService = nullptr;

    void OnStart(IContext& context) override
    {
        m_CastleService = context.Services().Require<CastleService>();
    }
    void OnShow(bool) override
    {
        m_Content->setActive(m_CastleService->IsStageCleared(m_ShowStageId, StageDifficulty::Common)
            && !m_CastleService->IsStageCleared(m_HideStageId, StageDifficulty::Common));
    }
};

} // namespace Corvane
