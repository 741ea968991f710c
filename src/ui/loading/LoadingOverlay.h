#pragma once

#include "engine/tasks/Task.h"
#include "engine/ui/Group.h"

namespace Corvane {

/// Covers the whole screen, above all scenes. Between its uses its object is off.
class LoadingOverlay final : public eng::Component {
    DESCRIBED(LoadingOverlay, eng::Component)
    FIELD(eng::Handle<eng::Group>, m_CanvasGroup);
    FIELD(float, m_FadeInTime) = 0.4f; // real seconds; 0: at once
    FIELD(float, m_FadeOutTime) = 0.2f;

public:
    eng::Task<> Show(); // ends when it covers everything
    eng::Task<> Hide(); // nothing unless it is shown

private:
    eng::Task<> Fade(float alpha, float seconds);
};

} // namespace Corvane
