#pragma once

#include "desktop/ads/SimulatedAdsSetting.h"
#include "engine/tasks/Task.h"
#include "engine/ui/Label.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Counts down above the whole game. Who closes it earlier has seen nothing. It takes all taps, as a real one
/// does, whatever the game blocks below.
class SimulatedAdWindow final : public eng::Component {
    DESCRIBED(SimulatedAdWindow, eng::Component)
    FIELD(eng::Handle<eng::Label>, m_SecondsLeft);
    FIELD(eng::Handle<GuiButton>, m_CloseButton); // at any time
    FIELD(eng::Handle<GuiButton>, m_GoOnButton); // at the end, in place of the seconds

public:
    /// A closed one; none if the settings have none.
    static eng::Task<eng::Handle<SimulatedAdWindow>> Load(eng::AssetAddress address);
    eng::Task<bool> Show(double seconds); // whether it was seen to the end
    void Close();

private:
    void created() override;
    void update() override;

    double m_End = 0; // real time
    bool m_IsOver = false;
};

/// Time passes as it would with a window, also where there is none.
eng::Task<bool> WatchSimulated(eng::Handle<SimulatedAdWindow> window, double seconds);

} // namespace Corvane
