#pragma once

#include "core/Lifecycle.h"
#include "engine/assets/Asset.h"
#include "framework/UsesContext.h"
#include "tutorial/overlays/BaseTutorialOverlay.h"
#include "ui/screens/IScreenLoader.h"

namespace Corvane {

class ScreenItem;

/// Shows one overlay at a time above the screens of its scene, whose tutorials find it as a service.
class TutorialOverlayManager final : public eng::Component,
                                     public IInitializeWithContext,
                                     private IScreenLoader,
                                     public UsesContext {
    DESCRIBED(TutorialOverlayManager, eng::Component)
public:
    void DeInitialize() override;

    /// In place of the one before. Cancelled when another one comes meanwhile, or when it's hidden.
    eng::Task<eng::Handle<BaseTutorialOverlay>> Show(eng::AssetAddress overlay, TutorialOverlayData data);
    void Hide(); // fades away; nothing unless one is shown

private:
    eng::Task<ScreenView*> LoadScreen(ScreenSettingID id, eng::Handle<eng::Object> parent) override;
    void UnloadScreen(const ScreenSettingID&) override { }

    eng::AssetAddress m_Wanted;
    std::shared_ptr<ScreenItem> m_Shown;
};

} // namespace Corvane
