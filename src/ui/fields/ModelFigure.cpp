#include "engine/motion/ClipPlayer.h"

namespace Corvane {

/// A model that moves by itself: people and windmills of the hub.
class ModelFigure final : public eng::Component {
    DESCRIBED(ModelFigure, eng::Component)
    FIELD(std::string, m_Clip) = "idle"; // one of the model's own

    void start() override { object().getOrAdd<eng::ClipPlayer>().play(m_Clip); }
};

} // namespace Corvane
