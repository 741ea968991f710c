#pragma once

#include "engine/base/Maths.h"
#include "engine/motion/Ease.h"

#include <memory>
#include <string>
#include <vector>

namespace eng {

ENUMERATION(ClipWrap,
    Once, // ends on its last pose
    Loop,
    PingPong, // there and back, again and again
    Clamp // stays on its last pose and plays on
)

/// The values that one thing takes while a clip plays.
struct ClipTrack {
    struct Key {
        float time = 0;
        Vec4 value{0};
        Ease ease = Ease::Smooth; // on the way here from the key before
    };
    std::string object; // its path below the player's object: "lid/hinge"; empty: that object itself
    std::string
        component; // the class whose field moves; empty: the object's own position, angles, scale, active
    std::string property;
    std::vector<Key> keys; // in order of time, at least one

    Vec4 at(float time) const;
};

/// Calls a bindable method of the components on the player's object when its time has come.
struct ClipEvent {
    float time = 0;
    std::string method, text;
};

/// A movement of a tree of objects, from data/clips:
///
///     <Clip seconds="0.5" wrap="Once">
///       <move object="lid" property="angles">
///         <key time="0" value="0 0 0"/>
///         <key time="0.25" value="-70 0 0" ease="OutBack"/>
///       </move>
///       <move object="shine" component="Image" property="colour"> ... </move>
///       <event time="0.25" call="OnOpened" text="gold"/>
///     </Clip>
///
/// Or <Clip joints="attack"/>: the movement of that name that the model on the player's object has of its
/// own.
struct Clip {
    std::string name; // the file's
    float seconds = 0; // 0: as long as the joints' movement
    ClipWrap wrap = ClipWrap::Once;
    std::string joints;
    std::vector<ClipTrack> tracks;
    std::vector<ClipEvent> events; // in order of time
};

/// `path` is what errors call it. Any thread.
std::shared_ptr<Clip> readClip(const std::string& text, const std::string& path);

/// The moment of a clip that shows when so much time has passed. A time that equals the length is its end, in
/// loops too.
float clipMoment(float time, float seconds, ClipWrap wrap);

} // namespace eng
