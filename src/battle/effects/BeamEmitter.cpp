#include "battle/effects/BeamEmitter.h"

#include "engine/tasks/Time.h"

namespace Corvane {

namespace {

constexpr float ModelLength = 4; // of all beams, along z

} // namespace

void BeamEmitter::SetBeam(eng::Vec3 startPosition, eng::Vec3 endPosition)
{
    m_Length = glm::distance(startPosition, endPosition);
    object().setPosition(startPosition);
    object().setForward(endPosition - startPosition);
    if (!beamTargetHitFX)
        return;
    beamTargetHitFX->setPosition(endPosition);
    beamTargetHitFX->setForward(startPosition - endPosition);
}

void BeamEmitter::PlayBeam()
{
    m_Time = 0;
    Show(0.5f); // short ones are seen from the first frame on
}

void BeamEmitter::update()
{
    m_Time += eng::Time::current().frameTime();
    const float formed = beamFormationTime > 0 ? std::min(m_Time / beamFormationTime, 1.f) : 1;
    const float fading = m_Time - beamFormationTime - beamLifetime;
    if (beamLifetime <= 0 || fading <= 0)
        Show(std::max(formed, 0.5f));
    else
        Show(beamFormationTime > 0 ? std::max(1 - fading / beamFormationTime, 0.f) : 0);
}

void BeamEmitter::Show(float share)
{
    const float width = m_DesiredWidth * share;
    const int beam = m_Model->joint("beam"), end = m_Model->joint("end");
    m_Model->showJoint(beam, width > 0);
    m_Model->showJoint(end, width > 0);
    m_Model->scaleJoint(beam, {width, width, m_Length / ModelLength});
    m_Model->scaleJoint(end, eng::Vec3(width));
    if (end >= 0)
        m_Model->pose()[static_cast<size_t>(end)].position = {0, 0, m_Length};
}

} // namespace Corvane
