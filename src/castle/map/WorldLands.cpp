#include "castle/map/WorldLands.h"

#include "engine/assets/Asset.h"
#include "engine/render/SolidVisual.h"
#include "engine/tasks/Cancel.h"

namespace Corvane {

void WorldLand::SetOpen(bool isOpen)
{
    constexpr eng::Colour Dusk{0.66f, 0.6f, 0.88f, 1};
    m_Open->setActive(isOpen);
    m_Dusk->setActive(!isOpen);
    std::vector<eng::SolidVisual*> bodies;
    object().below(bodies);
    for (eng::SolidVisual* body : bodies)
        if (!body->object().isBelow(*m_Dusk))
            body->setColour(isOpen ? eng::Colour() : Dusk);
}

eng::Task<> WorldLands::ShowCastle(eng::AssetAddress model)
{
    const auto loaded = co_await eng::load<eng::Object>(model, eng::life(*this));
    eng::copy(*loaded, m_Castle.get());
}

} // namespace Corvane
