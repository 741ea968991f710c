#pragma once

#include "cloud/links/DeepLinkActionSetting.h"
#include "framework/Condition.h"
#include "ui/UiIds.h"
#include "ui/sceneries/SceneryData.h"

namespace Corvane {

struct DeepLinkAction {
    DESCRIBED(DeepLinkAction)
    FIELD(std::unique_ptr<Condition>, m_Condition, eng::storedAs("Condition")); // none: it always holds
    FIELD(ScenerySettingId, SceneryId);
    FIELD(std::vector<ScenerySettingId>, SceneriesUnderId); // the way back, the nearest first

    bool IsPossible(IContext& context) const;
};

/// Shows a scenery: that of the first action whose condition holds.
class DeepLinkShowSceneryActionSetting : public DeepLinkActionSetting {
    DESCRIBED(DeepLinkShowSceneryActionSetting, DeepLinkActionSetting)
    FIELD(DeepLinkAction, m_MainAction);
    FIELD(std::vector<DeepLinkAction>, m_FallbackActions);

    eng::Task<> Execute(IContext& context) const final;

private:
    virtual SceneryData GetMainData() const { return {}; } // for the scenery of the main action
};

} // namespace Corvane
