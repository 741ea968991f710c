#pragma once

#include "engine/motion/Ease.h"
#include "engine/tasks/Task.h"
#include "engine/ui/Graphic.h"

namespace Corvane {

/// Darkens everything but a place with round corners, and keeps fingers off the rest too.
class TutorialHole final : public eng::Graphic {
    DESCRIBED(TutorialHole, eng::Graphic)
    FIELD(float, m_Radius) = 40; // of the corners
    FIELD(float, m_Duration) = 0.4f; // real seconds: the game may stand
    FIELD(eng::Ease, m_AnimEase) = eng::Ease::OutExpo;

public:
    void SetPlace(const eng::Rect& place); // in own units, with the pivot at 0
    eng::Task<> Animate(); // closes from the whole screen to the place

private:
    void paint(eng::Painter& painter) const override;

    eng::Rect m_Place;
    float m_Opening = 1; // from the place to the whole screen
};

} // namespace Corvane
