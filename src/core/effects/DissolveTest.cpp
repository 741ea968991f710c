#include "engine/render/Material.h"
#include "engine/render/Visual.h"
#include "engine/tasks/Time.h"

#include <cmath>

namespace Corvane {

/// Lets its object burst and come together again, without end: to look at the effect.
class DissolveTest final : public eng::Component {
    DESCRIBED(DissolveTest, eng::Component)
    std::shared_ptr<eng::Material> m_Material;

    void start() override { m_Material = object().get<eng::Visual>()->own(); }
    void update() override
    {
        static const eng::PropertyId Amount("_DissolveAmount");
        m_Material->setNumber(
            Amount, static_cast<float>(std::sin(eng::Time::current().seconds(eng::Clock::Game)) + 1) / 2);
    }
};

} // namespace Corvane
