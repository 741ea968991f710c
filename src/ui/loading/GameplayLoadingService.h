#pragma once

#include "core/Lifecycle.h"
#include "engine/assets/Asset.h"

namespace Corvane {

class LoadingOverlay;

/// Covers the screen while a run is prepared: show it before the battle's scenery is opened, hide it when the
/// battle is ready.
class GameplayLoadingService final : public IStarteableWithContextAsync {
public:
    eng::Task<> Show();
    eng::Task<> Hide();

private:
    eng::Task<> OnStartAsync(IContext& context) override;

    eng::Handle<LoadingOverlay> m_OverlayCanvas; // none: runs start uncovered
};

} // namespace Corvane
