/*
 * Reads clips from XML and registers the loader for them. `readClip` checks the tags and
 * attributes, takes the clip's name from its path, has `readTrack` read each <move>, and puts the
 * events in order of time, as playing them expects.
 */
#include "engine/assets/AssetLoader.h"
#include "engine/data/Xml.h"
#include "engine/motion/Clip.h"

#include <algorithm>

namespace eng {

namespace {

ClipTrack readTrack(const XmlPlace& place)
{
    ClipTrack track{place.text("object"), place.text("component"), place.required("property"), {}};
    for (const XmlPlace& key : place.children("key")) {
        track.keys.push_back(
            {key.number("time", 0), key.value("value"), key.enumeration("ease", Ease::Smooth)});
        // Equal times are allowed and make a jump: from the second of two keys at 0.5, its value
        // counts.
        if (track.keys.size() > 1 && track.keys.back().time < track.keys[track.keys.size() - 2].time)
            key.fail("this key comes before the one above it");
    }
    // `ClipTrack::at` takes the first key without asking whether there is one.
    if (track.keys.empty())
        place.fail("nothing moves without a <key>");
    return track;
}

} // namespace

std::shared_ptr<Clip> readClip(const std::string& text, const std::string& path)
{
    const XmlFile xml(path, text);
    const XmlPlace root = xml.root("Clip");
    root.allow({"seconds", "wrap", "joints"}, {"move", "event"});
    auto clip = std::make_shared<Clip>();
    // "data/clips/chest.xml" gives "chest". Without a slash, `rfind` gives `npos`, and adding 1
    // makes it 0, the start of the path.
    const size_t name = path.rfind('/') + 1;
    clip->name = path.substr(name, path.rfind('.') - name);
    clip->seconds = root.number("seconds", 0);
    clip->wrap = root.enumeration("wrap", ClipWrap::Once);
    clip->joints = root.text("joints");
    if (clip->joints.empty() && clip->seconds <= 0)
        root.fail("a clip needs its length in seconds, or the name of a model's movement");
    for (const XmlPlace& move : root.children("move")) {
        move.allow({"object", "component", "property"}, {"key"});
        clip->tracks.push_back(readTrack(move));
    }
    for (const XmlPlace& event : root.children("event")) {
        event.allow({"time", "call", "text"}, {});
        ClipEvent read{event.number("time", 0), event.required("call"), event.text("text")};
        // Goes before the first later event, so the file may list events in any order, and those
        // of equal time keep the file's order.
        const auto later = std::find_if(clip->events.begin(), clip->events.end(),
            [&](const ClipEvent& other) { return other.time > read.time; });
        clip->events.insert(later, std::move(read));
    }
    return clip;
}

namespace {

const AssetLoader<Clip> Loader(
    {{"clips/", ".xml"}}, [](AssetFile& file) { return readClip(file.text(), file.path()); });

} // namespace

} // namespace eng
