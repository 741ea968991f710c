/*
 * Before a draw, turns the safe area into shares of the game's screen and makes them the
 * rectangle's anchors, so the layout follows when the window or its bars change. It listens only
 * while enabled.
 */
#include "engine/app/App.h"
#include "engine/ui/Canvases.h"
#include "ui/viewport/ViewportGeometry.h"

namespace Corvane {

/// Keeps its rectangle, whose parent fills the screen, clear of notches and rounded corners.
class SafeAreaWidget final : public eng::Component {
    DESCRIBED(SafeAreaWidget, eng::Component)
    eng::Rect m_Shown;

    void enabled() override { eng::Canvases::current().beforeDraw.add({this, &SafeAreaWidget::Fit}); }
    void disabled() override { eng::Canvases::current().beforeDraw.remove({this, &SafeAreaWidget::Fit}); }

    void Fit()
    {
        const eng::Rect screen = eng::Canvases::current().screen();
        const eng::Rect safe = ViewportGeometry::RelativeTo(
            ViewportGeometry::Intersect(eng::App::current().safeArea(), screen), screen);
        // Setting anchors only on a change spares needless layout work; without any width the last
        // anchors stay.
        if (safe == m_Shown || safe.width <= 0)
            return;
        m_Shown = safe;
        auto& rectangle = eng::Rectangle::require(object());
        rectangle.setAnchors({safe.x, safe.y}, {safe.right(), safe.top()});
        rectangle.setOffsets(eng::Vec2(0), eng::Vec2(0));
    }
};

} // namespace Corvane
