#pragma once

#include "core/Lifecycle.h"
#include "core/ui/AnimationHandler.h"
#include "engine/assets/Asset.h"
#include "ui/effects/EffectOverlaySetting.h"
#include "ui/screens/ScreenWidget.h"

#include <map>

namespace Corvane {

/// Plays effects at fixed places of its screen. There is a copy of each from the start, and more when the
/// same one plays several times at once.
class EffectsOverlay final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(EffectsOverlay, ScreenWidget)
    FIELD(std::vector<eng::Handle<eng::Object>>, m_Anchors); // in the order of EffectUIAnchor

public:
    eng::Task<> ShowEffect(EffectOverlaySettingId effect); // until it has played

private:
    struct Pool {
        eng::Asset<AnimationHandler> Template;
        std::vector<eng::Handle<AnimationHandler>> Idle;
    };
    void Initialize(IContext& context) override;
    eng::Task<> Fill(EffectOverlaySettingId effect);
    AnimationHandler& Copy(const EffectOverlaySettingId& effect, const Pool& pool) const;

    std::map<eng::Guid, Pool> m_Pools;
};

} // namespace Corvane
