/*
 * Fetches the material once at the start, then sets its dissolve amount from the game clock in
 * every update.
 */
#include "core/effects/DissolveTest.h"

#include "engine/objects/Object.h"
#include "engine/tasks/Time.h"

#include <cmath>

namespace Corvane {

void DissolveTest::start()
{
    m_Material = object().get<eng::Visual>()->own();
}

void DissolveTest::update()
{
    static const eng::PropertyId Amount("_DissolveAmount");
    // Moves the sine from -1..1 to 0..1; one round takes about 6.3 game seconds.
    m_Material->setNumber(
        Amount, static_cast<float>(std::sin(eng::Time::current().seconds(eng::Clock::Game)) + 1) / 2);
}

} // namespace Corvane
