#include "core/Lifecycle.h"
#include "engine/app/App.h"
#include "engine/ui/Canvases.h"
#include "framework/IGameState.h"
#include "framework/RegisterService.h"

namespace Corvane {
namespace {

/// Lets a finger move as far on every screen before a press becomes a drag.
class EventSystemService final : public IInitializeWithContext, public ISceneState {
    void Initialize(IContext&) override { SetDragThreshold(); } // players may have to answer before any scene
    void SceneActivated(IScene&, const DependencyLocator&) override { SetDragThreshold(); }

    static void SetDragThreshold()
    {
        constexpr float Threshold = 10, BaselineDpi = 160; // pixels on a screen of so many dots per inch
        constexpr float Smallest = 5, Largest = 80;
        const float dots = eng::App::current().dotsPerInch();
        const float pixels = (dots > 0 ? dots : BaselineDpi) / BaselineDpi * Threshold;
        eng::Canvases::current().pointers().setDragThreshold(
            std::clamp(static_cast<float>(eng::nearestInt(pixels)), Smallest, Largest));
    }
};

const RegisterService<EventSystemService> Registered;

} // namespace
} // namespace Corvane
