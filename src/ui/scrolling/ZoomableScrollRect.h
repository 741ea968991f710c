#pragma once

#include "engine/ui/ScrollView.h"

namespace Corvane {

/// A view of a map: one finger moves it, two zoom it, and so do the wheel, two taps, and a finger that comes
/// back right after a tap and pulls up or down. Whatever the player zooms at stays under the finger.
class ZoomableScrollRect final : public eng::ScrollView {
    DESCRIBED(ZoomableScrollRect, eng::ScrollView)
    FIELD(float, m_DefaultZoom) = 0.85f;
    FIELD(float, m_MinZoom) = 0.5f;
    FIELD(float, m_MaxZoom) = 2;
    FIELD(float, m_ZoomLerpSpeed) = 10; // share of the rest of the way, a second
    FIELD(float, m_MouseWheelSensitivity) = 1;
    FIELD(float, m_SingleWaitTime) = 0.5f; // for the finger that comes back, real seconds

public:
    void ResetZoom(); // to the default, at once: for a map not shown yet
    float Zoom() const { return m_CurrentZoom; } // the content's scale, or where that is gliding to

    void dragPossible(eng::PointerData& pointer) override;
    void dragForgone(eng::PointerData& pointer) override;
    void dragBegan(eng::PointerData& pointer) override;
    void dragged(eng::PointerData& pointer) override;
    void dragEnded(eng::PointerData& pointer) override;
    void scrolled(eng::PointerData& pointer) override;

private:
    struct Finger {
        int64_t Id = 0;
        eng::Vec2 Position{0}; // in the view
        eng::Vec2 Start = Position; // where it came down
    };
    enum class Gesture {
        None, // fingers move the content
        OneFinger,
        Pinch,
        Spent // until all fingers are lifted
    };

    void disabled() override;
    void lateUpdate() override;

    eng::Vec2 InView(const eng::PointerData& pointer) const;
    float FingerDistance() const { return glm::distance(m_Fingers[0].Position, m_Fingers[1].Position); }
    void Follow(const eng::PointerData& pointer);
    void Lift(eng::PointerData& pointer);
    void StartZoom(Gesture gesture, eng::Vec2 inView);
    void ZoomInOrBack(); // after two taps
    void ZoomTo(float zoom) { m_CurrentZoom = std::clamp(zoom, m_MinZoom, m_MaxZoom); }

    float m_CurrentZoom = 1;
    eng::Vec2 m_Focus{0}; // of the content: stays where it is while the scale changes
    Gesture m_Gesture = Gesture::None;
    std::vector<Finger> m_Fingers; // that have come down here
    float m_StartZoom = 1, m_StartDistance = 1;
    eng::Vec2 m_Tap{0}; // the last one, in the view
    float m_TapTime = 0; // how long a finger may still come back
};

} // namespace Corvane
