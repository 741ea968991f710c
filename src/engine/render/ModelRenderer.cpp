/*
 * Works out joint matrices for a model, and only when somebody asks. Clips shown are first noted
 * in a short list; asking for the pose or the matrices writes them into the pose in order. The
 * changes made by game code are kept apart and applied while matrices are built, so a new clip
 * doesn't wipe them out.
 */
#include "engine/render/ModelRenderer.h"

#include <glm/gtc/matrix_transform.hpp>

namespace eng {

void ModelRenderer::setModel(AssetRef<Model> model)
{
    m_model = std::move(model);
    // Makes `prepare` start anew even for the same model. Changes go as well, since their joint
    // numbers belong to the old model.
    m_preparedFor = nullptr;
    m_pose.clear();
    m_joints.clear();
    m_shownCount = 0;
    m_changes.clear();
}

void ModelRenderer::prepare() const
{
    if (m_preparedFor == m_model.get())
        return;
    m_preparedFor = m_model.get();
    m_pose.resize(m_model ? m_model->joints.size() : 0);
    m_joints.resize(m_pose.size());
    if (m_model)
        m_model->rest(m_pose);
    m_isOld = true;
    m_shownCount = 0;
}

void ModelRenderer::show(const ModelClip& clip, float seconds, JointLayer layer)
{
    // Comes first because it empties the list of moments when the model is new.
    prepare();
    // A whole clip resets all joints, so earlier moments needn't be worked out. A fifth layer
    // finds the list full; the four before it are then written into the pose to make room.
    if (layer == JointLayer::Whole)
        m_shownCount = 0;
    else if (m_shownCount == m_shown.size())
        workOut();
    // Only the clip's address is kept, so the clip must live until the moment is worked out.
    m_shown[m_shownCount++] = {&clip, seconds, layer};
    m_isOld = true;
}

void ModelRenderer::workOut() const
{
    for (const Moment& shown : std::span(m_shown).first(m_shownCount)) {
        if (shown.layer == JointLayer::Whole)
            m_model->rest(m_pose);
        shown.clip->pose(shown.seconds, m_pose);
    }
    m_shownCount = 0;
}

std::span<JointPose> ModelRenderer::pose()
{
    prepare();
    // Waiting clips go in first, or they would later overwrite what the caller writes.
    workOut();
    m_isOld = true;
    return m_pose;
}

ModelRenderer::Change* ModelRenderer::changeOf(int joint)
{
    if (joint < 0)
        return nullptr;
    m_isOld = true;
    for (Change& change : m_changes)
        if (change.joint == joint)
            return &change;
    return &m_changes.emplace_back(Change{joint});
}

void ModelRenderer::turnJoint(int joint, const Quat& turn)
{
    if (Change* change = changeOf(joint))
        change->turn = turn;
}

void ModelRenderer::scaleJoint(int joint, Vec3 scale)
{
    if (Change* change = changeOf(joint))
        change->scale = scale;
}

void ModelRenderer::showJoint(int joint, bool isShown)
{
    if (Change* change = changeOf(joint))
        change->isShown = isShown;
}

void ModelRenderer::place(size_t joint) const
{
    const JointPose& pose = m_pose[joint];
    // A zero matrix shrinks the joint, and all joints below it, to a single point.
    Mat4 matrix = pose.isHidden ? Mat4(0) : glm::mat4_cast(pose.rotation);
    matrix[3] = Vec4(pose.position, 1);
    for (const Change& change : m_changes)
        if (static_cast<size_t>(change.joint) == joint)
            matrix
                = glm::scale(matrix * glm::mat4_cast(change.turn), change.isShown ? change.scale : Vec3(0));
    const int parent = m_model->joints[joint].parent;
    // `joints` goes upwards through the list, so the parent's matrix is already up to date.
    m_joints[joint] = parent < 0 ? matrix : m_joints[static_cast<size_t>(parent)] * matrix;
}

std::span<const Mat4> ModelRenderer::joints() const
{
    prepare();
    // Reads the mark and clears it in one go; without changes the finished matrices are answered
    // again.
    if (!std::exchange(m_isOld, false))
        return m_joints;
    workOut();
    for (size_t i = 0; i < m_joints.size(); ++i)
        place(i);
    return m_joints;
}

Mat4 ModelRenderer::jointMatrix(int joint) const
{
    const std::span<const Mat4> all = joints();
    const bool exists = joint >= 0 && static_cast<size_t>(joint) < all.size();
    return exists ? object().worldMatrix() * all[static_cast<size_t>(joint)] : object().worldMatrix();
}

} // namespace eng
