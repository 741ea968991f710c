#pragma once

#include "engine/render/Model.h"
#include "engine/render/SolidVisual.h"

#include <array>

namespace eng {

/// Shows a model. Players of clips write its pose; on top of that, game code turns, scales and hides single
/// joints.
class ModelRenderer final : public SolidVisual {
    DESCRIBED(ModelRenderer, SolidVisual)
    FIELD(AssetRef<Model>, m_model, storedAs("model"));

public:
    const Model* model() const { return m_model.get(); }
    const std::shared_ptr<Model>& shareModel() const { return m_model.share(); }
    void setModel(AssetRef<Model> model); // at rest, with all joints as they are made

    /// A moment of one of its model's clips. It is worked out only when somebody looks.
    void show(const ModelClip& clip, float seconds, JointLayer layer);
    /// For writing, one pose a joint: what comes from clips. Ask again for every change.
    std::span<JointPose> pose();

    /// These stay until they are changed; -1 (no such joint) is ignored.
    void turnJoint(int joint, const Quat& turn); // about itself, after the pose
    void scaleJoint(int joint, Vec3 scale);
    void showJoint(int joint, bool isShown); // with all joints below it

    int joint(std::string_view name) const { return m_model ? m_model->joint(name) : -1; }
    /// Where it stands in the world; the object's own place for -1.
    Mat4 jointMatrix(int joint) const;
    Vec3 jointPosition(int joint) const { return Vec3(jointMatrix(joint)[3]); }

    const Mesh* mesh() const override { return m_model ? &m_model->mesh : nullptr; }
    std::span<const Mat4> joints() const override;
    Box bounds() const override { return m_model ? m_model->bounds : Box(); }
    bool isOutlined() const override { return SolidVisual::isOutlined() && m_model && m_model->isOutlined; }

private:
    struct Change {
        int joint;
        Quat turn{1, 0, 0, 0};
        Vec3 scale{1};
        bool isShown = true;
    };
    struct Moment {
        const ModelClip* clip;
        float seconds;
        JointLayer layer;
    };
    Change* changeOf(int joint);
    void prepare() const;
    void workOut() const; // what clips have shown since
    void place(size_t joint) const;

    // Made for m_preparedFor on first use: templates never need them.
    mutable const Model* m_preparedFor = nullptr;
    mutable std::vector<JointPose> m_pose; // before m_shown
    mutable std::vector<Mat4> m_joints;
    mutable bool m_isOld = true; // m_joints don't follow m_pose yet
    mutable std::array<Moment, 4> m_shown; // the lowest first
    mutable size_t m_shownCount = 0;
    std::vector<Change> m_changes;
};

} // namespace eng
