#pragma once

#include "engine/motion/Clip.h"
#include "engine/motion/Property.h"
#include "engine/render/Model.h"

#include <memory>
#include <vector>

namespace eng {

class ModelRenderer;
struct Method;

/// The joints of the model that a player moves: on its object, or the first one below.
class JointBody {
public:
    explicit JointBody(const Object& root);

    const Model* model() const; // none without a model
    ModelRenderer* renderer() const { return Slots::exists(m_key) ? m_renderer : nullptr; }

private:
    ModelRenderer* m_renderer = nullptr;
    HandleKey m_key;
};

/// A clip tied to the tree that it moves: everything is found once, so that playing costs next to nothing.
class ClipBinding {
public:
    /// What the clip names but the tree lacks is reported, and stays as it is.
    ClipBinding(std::shared_ptr<const Clip> clip, const Object& root);

    const Clip& clip() const { return *m_clip; }
    struct Length {
        float seconds = 0;
        ClipWrap wrap = ClipWrap::Once; // as its designer wants it
    };
    Length length() const;
    bool movesOnlyJoints() const { return m_tracks.empty() && m_events.empty(); } // so nobody hears of it

    /// Remembers what shows now; `show` with a share below 1 comes from there.
    void holdPresent();
    void show(float moment, float share = 1, JointLayer layer = JointLayer::Whole);
    /// Calls the events after one time up to another, through as many repetitions as lie between.
    void callEvents(float after, float upTo, ClipWrap wrap) const;

private:
    void bindTrack(const ClipTrack& track, const Object& root);
    void bindEvent(const ClipEvent& event, const Object& root);
    const ModelClip* jointClip() const;
    void showJoints(const ModelClip& clip, float moment, float share, JointLayer layer);

    struct BoundTrack {
        const ClipTrack* track;
        Property property;
        Vec4 held{0};
    };
    struct BoundEvent {
        const ClipEvent* event;
        const Method* method;
        void* part; // of the component
        HandleKey component;
    };
    std::shared_ptr<const Clip> m_clip;
    std::vector<BoundTrack> m_tracks;
    std::vector<BoundEvent> m_events;
    JointBody m_body;
    std::vector<JointPose> m_held;
    mutable std::shared_ptr<const Model> m_jointModel; // in which m_jointClip was looked for
    mutable const ModelClip* m_jointClip = nullptr;
};

} // namespace eng
