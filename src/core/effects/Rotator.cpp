#include "engine/data/Random.h"
#include "engine/objects/Component.h"
#include "engine/tasks/Time.h"

namespace Corvane {

/// Turns its object without end, about its own axes.
class Rotator final : public eng::Component {
    DESCRIBED(Rotator, eng::Component)
    FIELD(float, x) = 0; // degrees a game second
    FIELD(float, y) = 0;
    FIELD(float, z) = 0;

    void update() override
    {
        object().setLocalRotation(
            object().localRotation() * eng::fromAngles(eng::Vec3(x, y, z) * eng::frameTime()));
    }
};

/// Turns its object once, by chance: stones and bushes of one template then look different.
class RandomRotation final : public eng::Component {
    DESCRIBED(RandomRotation, eng::Component)
    FIELD(float, maxRotationX) = 30; // degrees to either side, about its own axes
    FIELD(float, maxRotationY) = 30;
    FIELD(float, maxRotationZ) = 30;

    void start() override
    {
        const auto pick = [](float most) { return eng::visualRandom().range(-most, most); };
        const float aboutX = pick(maxRotationX), aboutY = pick(maxRotationY), aboutZ = pick(maxRotationZ);
        object().setLocalRotation(object().localRotation() * eng::fromAngles({aboutX, aboutY, aboutZ}));
    }
};

} // namespace Corvane
