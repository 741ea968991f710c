#include "core/Lifecycle.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "ui/viewport/ICameraBanner.h"
#include "ui/viewport/ViewportService.h"

namespace Corvane {
namespace {

/// Cameras and canvases follow the viewport, so that it is all that a banner changes.
class CameraService final : public UsesContext, public ICameraBanner {
    void SetBannerBottomSize(int pixels) override
    {
        Service<ViewportService>().SetBottomReservation(static_cast<float>(pixels));
    }
};

const RegisterService<CameraService> Registered;

} // namespace
} // namespace Corvane
