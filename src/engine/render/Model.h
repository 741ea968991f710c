#pragma once

#include "engine/render/Mesh.h"

#include <memory>
#include <span>
#include <string>
#include <string_view>

namespace eng {

/// Where a joint of a model stands, in its parent joint.
struct JointPose {
    Vec3 position{0};
    Quat rotation{1, 0, 0, 0};
    bool isHidden = false; // with all joints below it
};

struct ModelJoint {
    std::string name;
    int parent = -1; // always before it in the list; -1: the model itself
    JointPose rest;
};

/// How a clip goes on a pose: what becomes of the joints that it leaves out.
enum class JointLayer {
    Whole, // they return to rest
    OnTop, // they stay as another clip has put them
};

/// A movement of a model's joints. It is kept as poses in short steps: showing one costs no more than copying
/// it.
class ModelClip {
public:
    ModelClip(std::string name, float seconds, bool loops)
        : m_name(std::move(name))
        , m_seconds(seconds)
        , m_loops(loops)
    {
    }

    const std::string& name() const { return m_name; }
    float seconds() const { return m_seconds; }
    bool loops() const { return m_loops; } // as its designer wants it; players may differ

    /// Writes the pose at a time from 0 to `seconds()`; joints that don't take part stay as they are.
    void pose(float time, std::span<JointPose> joints) const;

    static constexpr float StepsPerSecond = 60;
    /// For readers: the joints that take part, then their poses, step by step.
    void setJoints(std::vector<uint8_t> joints) { m_joints = std::move(joints); }
    void addPose(Vec3 position, const Quat& rotation) { m_steps.push_back({position, rotation}); }

private:
    struct Step {
        Vec3 position;
        Quat rotation;
    };
    std::string m_name;
    float m_seconds;
    bool m_loops;
    std::vector<uint8_t> m_joints;
    std::vector<Step> m_steps;
};

/// A body with joints and its movements, from data/models. Its feet stand at y 0, and it looks along z.
class Model {
public:
    Mesh mesh;
    std::vector<ModelJoint> joints; // the first is the body itself: parts that never move hang on it
    std::vector<ModelClip> clips;
    Box bounds; // at rest
    bool isOutlined = true; // in ink: all but trees, rocks and the like

    int joint(std::string_view name) const; // -1: none
    const ModelClip* clip(std::string_view name) const;
    /// Writes the rest pose.
    void rest(std::span<JointPose> pose) const;
};

/// From a file of data/models. It lists a model's parts, or names another model and the hues to swap:
/// {"model": "tree", "recolour": {"leaf": "gold"}}. `path` is what errors call it. Any thread.
std::shared_ptr<Model> readModel(const std::string& text, const std::string& path);

} // namespace eng
