/*
 * Ties a clip to a tree of objects and then plays it there. The constructor looks up each track's
 * property and each event's methods once; `show` then writes the values of a moment, joints first,
 * and `callEvents` calls what lies between two times. `holdPresent` has to come before a `show`
 * with a share below 1, because the mix starts from what it stored. Objects and components may go
 * away after binding, so their existence is asked again before each use.
 */
#include "engine/motion/ClipBinding.h"

#include "engine/base/Log.h"
#include "engine/objects/Component.h"
#include "engine/render/ModelRenderer.h"

#include <charconv>
#include <limits>

namespace eng {

namespace {

// Walks down one name at a time and takes the first child of that name. "lid/hinge" looks for
// "lid" below the root, then for "hinge" below that. An empty path gives the root itself, a name
// that isn't there gives null.
const Object* findBelow(const Object& root, std::string_view path)
{
    const Object* object = &root;
    while (object && !path.empty()) {
        const std::string_view name = path.substr(0, path.find('/'));
        // The last name has no slash behind it: for "hinge" this removes 5 characters, not 6.
        path.remove_prefix(std::min(name.size() + 1, path.size()));
        const auto& children = object->children();
        const auto found = std::find_if(
            children.begin(), children.end(), [&](const Object* child) { return child->name() == name; });
        object = found == children.end() ? nullptr : *found;
    }
    return object;
}

} // namespace

JointBody::JointBody(const Object& root)
    : m_renderer(root.below<ModelRenderer>(Inactive::Include))
    , m_key(m_renderer ? Slots::innerKeyOf(*m_renderer) : HandleKey())
{
}

const Model* JointBody::model() const
{
    const ModelRenderer* shown = renderer();
    return shown ? shown->model() : nullptr;
}

ClipBinding::ClipBinding(std::shared_ptr<const Clip> clip, const Object& root)
    : m_clip(std::move(clip))
    , m_body(root)
{
    // Each track and event is bound on its own, so that one with a wrong name is logged and left
    // out while the others still play.
    const auto tell = [&](const auto& bind) {
        try {
            bind();
        } catch (const Error& error) {
            logError("clip " + m_clip->name + ": " + error.what(), &root);
        }
    };
    for (const ClipTrack& track : m_clip->tracks)
        tell([&] { bindTrack(track, root); });
    for (const ClipEvent& event : m_clip->events)
        tell([&] { bindEvent(event, root); });
    const Model* model = m_clip->joints.empty() ? nullptr : m_body.model();
    if (!model)
        return;
    m_held.reserve(m_body.renderer()->pose().size()); // both make room now, not in battle
    if (!jointClip())
        logError("clip " + m_clip->name + ": the model has no movement \"" + m_clip->joints + "\"", &root);
}

void ClipBinding::bindTrack(const ClipTrack& track, const Object& root)
{
    const Object* object = findBelow(root, track.object);
    if (!object)
        throw Error(ErrorKind::InvalidData, "there is no \"" + track.object + "\" to move");
    // The pointer to the track stays good because `m_clip` keeps the clip alive.
    m_tracks.push_back(
        {&track, Property::find(const_cast<Object&>(*object), track.component, track.property)});
}

void ClipBinding::bindEvent(const ClipEvent& event, const Object& root)
{
    // Every component that has the method gets the event, so the count from before tells whether
    // there was one at all.
    const size_t before = m_events.size();
    for (Component* component : root.components()) {
        void* part = dynamic_cast<void*>(component);
        if (const Method* method = typeOf(*component).findMethod(event.method, part))
            m_events.push_back({&event, method, part, Slots::innerKeyOf(*component)});
    }
    if (m_events.size() == before)
        throw Error(ErrorKind::InvalidData, "no component here has a method " + event.method);
}

const ModelClip* ClipBinding::jointClip() const
{
    const ModelRenderer* shown = m_clip->joints.empty() ? nullptr : m_body.renderer();
    if (!shown || !shown->model())
        return nullptr;
    // Looks the movement up again only when the renderer shows another model. Keeping a share of
    // the model also keeps its address from being used by a new one, which this comparison would
    // mistake for the old. A movement that wasn't found is remembered as null in the same way.
    if (m_jointModel.get() != shown->model()) {
        m_jointModel = shown->shareModel();
        m_jointClip = m_jointModel->clip(m_clip->joints);
    }
    return m_jointClip;
}

ClipBinding::Length ClipBinding::length() const
{
    // A length in the clip itself wins, and then its wrap counts even if the joints' movement
    // loops.
    const ModelClip* joints = m_clip->seconds > 0 ? nullptr : jointClip();
    if (!joints)
        return {m_clip->seconds, m_clip->wrap};
    return {joints->seconds(), joints->loops() ? ClipWrap::Loop : m_clip->wrap};
}

void ClipBinding::holdPresent()
{
    for (BoundTrack& bound : m_tracks)
        if (bound.property.exists())
            bound.held = bound.property.read();
    if (jointClip()) {
        const auto pose = m_body.renderer()->pose();
        m_held.assign(pose.begin(), pose.end());
    }
}

void ClipBinding::show(float moment, float share, JointLayer layer)
{
    if (const ModelClip* joints = jointClip())
        showJoints(*joints, moment, share, layer);
    for (const BoundTrack& bound : m_tracks) {
        if (!bound.property.exists())
            continue;
        const Vec4 value = bound.track->at(moment);
        // Held 10, value 20 and share 0.25 give 12.5.
        bound.property.write(share >= 1 ? value : eng::mix(bound.held, value, share));
    }
}

void ClipBinding::showJoints(const ModelClip& clip, float moment, float share, JointLayer layer)
{
    ModelRenderer& body = *m_body.renderer();
    // This sets the new pose in full; the loop below then pulls it back towards the held one.
    body.show(clip, moment, layer);
    if (share >= 1)
        return;
    const std::span<JointPose> pose = body.pose();
    // The sizes differ when nothing was held or the renderer has changed its model since; then the
    // new pose shows without a mix.
    if (m_held.size() != pose.size())
        return;
    for (size_t i = 0; i < pose.size(); ++i) {
        pose[i].position = eng::mix(m_held[i].position, pose[i].position, share);
        pose[i].rotation = glm::slerp(m_held[i].rotation, pose[i].rotation, share);
    }
}

void ClipBinding::callEvents(float after, float upTo, ClipWrap wrap) const
{
    if (m_events.empty())
        return;
    const float seconds = length().seconds;
    // An infinite period makes the loop below run just once. There and back is one period, so a
    // ping-pong clip calls an event on the way there only.
    const float period = seconds <= 0 || wrap == ClipWrap::Once || wrap == ClipWrap::Clamp
        ? std::numeric_limits<float>::infinity()
        : wrap == ClipWrap::PingPong ? 2 * seconds
                                     : seconds;
    constexpr float MostRounds = 16; // a wild speed must not hold up the frame
    // With a period of 1, 100.5 becomes 16.5: the place within the round stays, the number of
    // rounds shrinks.
    if (upTo > MostRounds * period)
        upTo = std::fmod(upTo, period) + MostRounds * period;
    // From 1.5 to 4.5 with a period of 2, the rounds cover 1.5 to the end, then all, then 0 to
    // 0.5.
    for (;; upTo -= period, after = -1) { // -1: what happens at 0 happens again
        for (const BoundEvent& bound : m_events) {
            // Asked for each event, since one called before it may have destroyed the component.
            if (bound.event->time <= after || bound.event->time > upTo || !Slots::exists(bound.component))
                continue;
            guard(Slots::thing(bound.component), [&] {
                int64_t number = 0;
                const std::string& text = bound.event->text;
                // "12" gives 12, while "gold" leaves the 0; the method gets the text as well.
                std::from_chars(text.data(), text.data() + text.size(), number);
                bound.method->call(bound.part, number, text);
            });
        }
        // At exactly one period the clip is at its end, so events at 0 wait until time goes beyond
        // it.
        if (!(upTo > period))
            return;
    }
}

} // namespace eng
