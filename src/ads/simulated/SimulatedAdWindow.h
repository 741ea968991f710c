#pragma once

#include "engine/tasks/Task.h"
#include "engine/ui/Label.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Counts down above the whole game. Who closes it earlier has seen nothing.
class SimulatedAdWindow final : public eng::Component {
    DESCRIBED(SimulatedAdWindow, eng::Component)
    FIELD(eng::Handle<eng::Label>, m_SecondsLeft);
    FIELD(eng::Handle<GuiButton>, m_CloseButton); // at any time
    FIELD(eng::Handle<GuiButton>, m_GoOnButton); // at the end, in place of the seconds

public:
    eng::Task<bool> Show(double seconds); // whether it was seen to the end
    void Close();

private:
    void created() override;
    void update() override;

    double m_End = 0; // real time
    bool m_IsOver = false;
};

} // namespace Corvane
