/*
 * Looks up joints and clips by name and turns a moment of a clip into joint poses by mixing the
 * two stored steps around it.
 */
#include "engine/render/Model.h"

namespace eng {

void ModelClip::pose(float time, std::span<JointPose> joints) const
{
    if (m_steps.empty())
        return;
    // A clip of 1 second with 2 joints holds 122 entries, 61 for each joint, so `last` is 60. Time
    // 0.505 gives place 30.3: step 30 and share 0.3.
    const size_t last = m_steps.size() / m_joints.size() - 1;
    const float place = std::clamp(time / m_seconds, 0.f, 1.f) * static_cast<float>(last);
    const size_t step = std::min(static_cast<size_t>(place), last);
    const float share = place - static_cast<float>(step);
    const Step* before = &m_steps[step * m_joints.size()];
    // At the very end there is no later step, so the last one is mixed with itself.
    const Step* after = &m_steps[std::min(step + 1, last) * m_joints.size()];
    for (const uint8_t joint : m_joints) {
        // Neighbouring steps are so close that a straight line between their rotations will do.
        joints[joint].position = eng::mix(before->position, after->position, share);
        // Mixing the four numbers works only if neighbours have matching signs, which `readClip`
        // sees to.
        joints[joint].rotation = glm::normalize(before->rotation * (1 - share) + after->rotation * share);
        ++before;
        ++after;
    }
}

int Model::joint(std::string_view name) const
{
    for (size_t i = 0; i < joints.size(); ++i)
        if (joints[i].name == name)
            return static_cast<int>(i);
    return -1;
}

const ModelClip* Model::clip(std::string_view name) const
{
    for (const ModelClip& clip : clips)
        if (clip.name() == name)
            return &clip;
    return nullptr;
}

void Model::rest(std::span<JointPose> pose) const
{
    for (size_t i = 0; i < joints.size(); ++i)
        pose[i] = joints[i].rest;
}

} // namespace eng
