#include "castle/map/WorldLands.h"

#include "engine/assets/Asset.h"
#include "engine/render/SolidVisual.h"
#include "engine/tasks/Cancel.h"

namespace Corvane {

namespace {

constexpr float LandLength = 18.9f, SeaAround = 13;

} // namespace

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

std::vector<eng::Vec3> WorldLand::Way() const
{
    std::vector<eng::Vec3> way;
    for (const eng::Vec3 stone : m_Way)
        way.push_back(object().toWorld(stone));
    return way;
}

eng::Task<> WorldLands::ShowLands(std::vector<eng::AssetAddress> lands)
{
    if (lands == m_Shown)
        co_return;
    const eng::CancelToken life = eng::life(*this);
    std::vector<eng::Asset<WorldLand>> loaded;
    for (const eng::AssetAddress& land : lands)
        loaded.push_back(co_await eng::load<WorldLand>(land, life));
    for (const eng::Handle<WorldLand>& old : m_Lands)
        eng::destroy(&old->object());
    m_Lands.clear();
    for (const eng::Asset<WorldLand>& land : loaded) {
        const auto before = static_cast<float>(m_Lands.size());
        m_Lands.emplace_back(&eng::copy(*land, &object()));
        m_Lands.back()->object().setLocalPosition({0, 0, before * LandLength});
    }
    m_Middle->setLocalPosition({0, 0, static_cast<float>(lands.size() - 1) / 2 * LandLength});
    m_Shown = std::move(lands);
}

float WorldLands::HeightOnMap() const
{
    const float length = static_cast<float>(m_Lands.size()) * LandLength + SeaAround;
    return OnMap({0, 0, length}).y - OnMap(eng::Vec3(0)).y;
}

} // namespace Corvane
