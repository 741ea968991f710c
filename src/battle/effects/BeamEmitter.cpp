/*
 * Lays a beam between two points and animates its width. SetBeam stores the length and turns the
 * object along the beam, PlayBeam restarts the clock, and update turns the time since then into a
 * share of the full width. Show applies that share to the strong and the weak model through
 * Stretch, so a new length reaches the models with the next Show.
 */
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
    if (beamSystem)
        beamSystem->setLength(m_Length);
    if (!beamTargetHitFX)
        return;
    beamTargetHitFX->setPosition(endPosition);
    beamTargetHitFX->setForward(startPosition - endPosition);
}

void BeamEmitter::PlayBeam()
{
    m_Time = 0;
    if (beamSystem)
        beamSystem->play();
    Show(0.5f); // short ones are seen from the first frame on
}

void BeamEmitter::update()
{
    m_Time += eng::Time::current().frameTime();
    const float formed = beamFormationTime > 0 ? std::min(m_Time / beamFormationTime, 1.f) : 1;
    // Negative while it swells or stays: with 0.06 to form and a lifetime of 0.5 it reaches 0 at
    // 0.56 s, and the width is 0 at 0.62 s.
    const float fading = m_Time - beamFormationTime - beamLifetime;
    if (beamLifetime <= 0 || fading <= 0)
        return Show(std::max(formed, 0.5f));
    Show(beamFormationTime > 0 ? std::max(1 - fading / beamFormationTime, 0.f) : 0);
    if (beamSystem)
        beamSystem->stop();
}

void BeamEmitter::Show(float share)
{
    constexpr float WeakWidth = 1.f / 3;
    const float width = m_DesiredWidth * share, strong = m_WeakFrom.value_or(m_Length);
    Stretch(*m_Model, 0, strong, width);
    // Without a weak distance, strong equals m_Length, so this part has no length and Stretch
    // hides it.
    if (m_WeakModel)
        Stretch(*m_WeakModel, strong, m_Length, width * WeakWidth);
}

void BeamEmitter::Stretch(eng::ModelRenderer& model, float from, float to, float width)
{
    const int beam = model.joint("beam"), end = model.joint("end");
    const bool isShown = width > 0 && to > from;
    model.showJoint(beam, isShown);
    model.showJoint(end, isShown);
    // A part from 2 to 8 is 6 long and gets a z scale of 6 / 4 = 1.5.
    model.scaleJoint(beam, {width, width, (to - from) / ModelLength});
    model.scaleJoint(end, eng::Vec3(width));
    // A negative index means that the model lacks the joint, and must not reach pose().
    if (beam >= 0)
        model.pose()[static_cast<size_t>(beam)].position = {0, 0, from};
    if (end >= 0)
        model.pose()[static_cast<size_t>(end)].position = {0, 0, to};
}

} // namespace Corvane
