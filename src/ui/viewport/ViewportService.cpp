#include "ui/viewport/ViewportService.h"

#include "engine/app/App.h"
#include "engine/objects/Scene.h"
#include "engine/render/Camera.h"
#include "engine/tasks/Wait.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Image.h"
#include "framework/RegisterService.h"
#include "ui/viewport/ViewportGeometry.h"

namespace Corvane {

namespace {

const RegisterService<ViewportService> Registered;

// height by width
constexpr float MinimumAspect = 1.25f;
constexpr float MaximumAspect = 7 / 3.f;

/// Black bars around the game's part of the window, above everything: whatever sticks out of a screen, and
/// whoever taps there, ends at them. They always hug that part from outside, so nothing needs to move them.
eng::Object& CreateBars()
{
    constexpr int OverEverything = 32767;
    constexpr float Far = 20; // times the game's part: farther than any window reaches
    eng::Object& bars = eng::create("Game viewport");
    eng::keep(bars);
    bars.add<eng::Canvas>().setOrder(OverEverything);
    const std::pair<const char*, eng::Vec4> sides[] = {{"left", {-Far, 0, 0, 1}}, {"right", {1, 0, Far, 1}},
        {"below", {-Far, -Far, Far, 0}}, {"above", {-Far, 1, Far, Far}}};
    for (const auto& [name, place] : sides) {
        eng::Rectangle& bar = eng::createElement(name, bars);
        bar.setAnchors({place.x, place.y}, {place.z, place.w});
        bar.setOffsets(eng::Vec2(0), eng::Vec2(0));
        bar.object().add<eng::Image>().setColour(eng::rgb(0x000000));
    }
    return bars;
}

} // namespace

void ViewportService::Initialize(IContext&)
{
    m_Bars = &CreateBars();
    eng::detach(Follow());
}

/// From the first frame on: the window may change while the game still loads.
eng::Task<> ViewportService::Follow()
{
    const eng::CancelToken life = eng::life(*m_Bars);
    for (;;) {
        Refresh();
        co_await eng::next(eng::FramePoint::Early, life);
    }
}

void ViewportService::DeInitialize()
{
    eng::destroy(m_Bars);
}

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
