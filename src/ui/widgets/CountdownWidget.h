#pragma once

#include "engine/data/DateTime.h"
#include "engine/motion/Ease.h"
#include "engine/tasks/Task.h"
#include "engine/ui/Label.h"

namespace Corvane {

/// Counts "3, 2, 1": each number pops up. In real time, as the game mostly stands meanwhile.
class CountdownWidget final : public eng::Component {
    DESCRIBED(CountdownWidget, eng::Component)
    FIELD(eng::Handle<eng::Rectangle>, m_NumberParent); // grows to its own size
    FIELD(eng::Handle<eng::Label>, m_Text);
    FIELD(eng::Vec2, m_InitSize) = eng::Vec2(0); // that each number starts from
    FIELD(eng::Ease, m_Ease) = eng::Ease::OutQuad;
    FIELD(float, m_AnimDuration) = 0.5f; // seconds; each number stays twice as long

public:
    /// From its whole seconds down to 1; ends early when another one begins.
    eng::Task<> AnimateTime(eng::TimeSpan time);

private:
    std::optional<eng::Vec2> m_FullSize;
    int m_Count = 0; // the newest one counts
};

} // namespace Corvane
