#include "engine/tasks/Routine.h"

namespace Corvane {

/// Shows a spell in three parts, each time it is switched on: its casting, then its work, then its end.
class ParticleHandler final : public eng::Component {
    DESCRIBED(ParticleHandler, eng::Component)
    FIELD(eng::Handle<eng::Object>, castParticle);
    FIELD(float, castFXDuration) = 0; // game seconds
    FIELD(eng::Handle<eng::Object>, loopingParticle); // beside the casting
    FIELD(float, loopDuration) = 0; // game seconds
    FIELD(eng::Handle<eng::Object>, endParticle);

    void enabled() override
    {
        eng::stopAll(*this);
        eng::run(*this, Flow());
    }

    eng::Routine Flow()
    {
        endParticle->setActive(false);
        castParticle->setActive(true);
        co_await eng::seconds(static_cast<double>(castFXDuration));
        loopingParticle->setActive(true);
        co_await eng::seconds(static_cast<double>(loopDuration));
        endParticle->setActive(true);
        castParticle->setActive(false);
        loopingParticle->setActive(false);
    }
};

} // namespace Corvane
