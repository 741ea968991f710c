#include "ui/viewport/ViewportService.h"

#include "engine/app/App.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvases.h"
#include "framework/RegisterService.h"
#include "ui/viewport/ViewportGeometry.h"

namespace Corvane {

namespace {

const RegisterService<ViewportService> Registered("GameViewportService");

// height by width
constexpr float MinimumAspect = 1.25f;
constexpr float MaximumAspect = 7 / 3.f;

} // namespace

void ViewportService::SetBottomReservation(float pixels)
{
    m_BottomReservation = std::max(pixels, 0.f);
    Refresh();
}

void ViewportService::Refresh()
{
    ViewportState state;
    state.Window = eng::Vec2(eng::Camera::windowSize());
    state.Pixels = ViewportGeometry::Fit(state.Window, m_BottomReservation, MinimumAspect, MaximumAspect);
    state.SafePixels = ViewportGeometry::Intersect(eng::App::current().safeArea(), state.Pixels);
    if (state == m_State || state.Pixels.width <= 0)
        return;
    m_State = state;
    eng::Canvases::current().setScreen(state.Pixels);
    Changed.tell(m_State);
}

} // namespace Corvane
