/*
 * Puts camps and clouds on the places of the empire's land and plays their farewells. A place
 * holds one camp, loaded in the background, and m_Camp says which one is wanted when a load ends.
 */
#include "events/empire/EmpireLand.h"

#include "engine/assets/Asset.h"
#include "engine/motion/Tweens.h"
#include "engine/tasks/Cancel.h"

namespace Corvane {

// --- a place

void EmpireLandPlace::SetCamp(const eng::AssetAddress& camp)
{
    if (m_Camp == camp)
        return;
    m_Camp = camp;
    eng::destroy(std::exchange(m_Loaded, nullptr));
    if (!camp.isEmpty())
        eng::detach(Load(camp));
}

// The address is taken by value: a reference could dangle after the wait.
eng::Task<> EmpireLandPlace::Load(eng::AssetAddress camp)
{
    const eng::CancelToken life = eng::life(*this);
    const auto loaded = co_await eng::load<eng::Object>(camp, life);
    if (m_Camp == camp && !m_Loaded) // it may have left and come back meanwhile: then two are on their way
        m_Loaded = &eng::copy(*loaded, &object());
}

void EmpireLandPlace::BreakCamp()
{
    constexpr double Pause = 1.1; // its sign goes at the same time
    eng::tween::sequence()
        .interval(Pause)
        .call([this] {
            // Tested only after the pause, as the camp may have arrived or gone by then.
            if (m_Loaded)
                eng::tween::scale(*m_Loaded, 0, 0.4).ease(eng::Ease::InBack).on(eng::Clock::Real);
        })
        .bindTo(*this)
        .on(eng::Clock::Real);
}

void EmpireLandPlace::CoverWithClouds(bool areThere)
{
    for (const eng::Handle<eng::Object>& cloud : m_Clouds)
        cloud->setActive(areThere);
}

void EmpireLandPlace::PartClouds()
{
    constexpr double Seconds = 0.9;
    constexpr float Drift = 2.5f; // as far again from the middle
    for (const eng::Handle<eng::Object>& cloud : m_Clouds) {
        // A cloud 100 from the middle ends at 250, shrinking to nothing on the way.
        eng::tween::moveLocal(*cloud, cloud->localPosition() * Drift, Seconds).on(eng::Clock::Real);
        eng::tween::scale(*cloud, 0, Seconds).ease(eng::Ease::InQuad).on(eng::Clock::Real);
    }
}

// --- the land

EmpireLandPlace* EmpireLand::GetPlace(int pointId) const
{
    // An event without room has point -1, and gets null like an index past the end.
    return pointId < 0 || pointId >= static_cast<int>(m_Places.size())
        ? nullptr
        : m_Places[static_cast<size_t>(pointId)].get();
}

} // namespace Corvane
