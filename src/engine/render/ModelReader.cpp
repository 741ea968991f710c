/*
 * Turns the JSON of a model into a mesh, joints, clips and bounds. Parts are read in the order of
 * the file: those with a shape become triangles on the joint that carries them, those without
 * become joints. Clips come next, since they name joints; their few keys are joined by smooth
 * curves and sampled into evenly spaced poses. The bounds come from the finished mesh at rest. A
 * file may instead name another model, which is then read with some of its colours swapped.
 */
#include "engine/assets/AssetLoader.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/motion/Ease.h"
#include "engine/render/Model.h"
#include "engine/render/Palette.h"
#include "engine/render/Solid.h"

#include <glm/gtc/matrix_transform.hpp>

#include <map>
#include <unordered_map>

namespace eng {

namespace {

float toNumber(const Json& json)
{
    return static_cast<float>(json.asFloat());
}

Vec3 toVector(const Json& json)
{
    return {toNumber(json.at(0)), toNumber(json.at(1)), toNumber(json.at(2))};
}

Vec3 vectorOr(const Json* json, Vec3 absent)
{
    return json ? toVector(*json) : absent;
}

/// Model files turn about z first, then y, then x.
Quat turned(Vec3 degrees)
{
    const Vec3 angles = degrees * (Pi / 180);
    return glm::angleAxis(angles.x, Vec3(1, 0, 0)) * glm::angleAxis(angles.y, Vec3(0, 1, 0))
        * glm::angleAxis(angles.z, Vec3(0, 0, 1));
}

// What the part leaves out keeps the defaults of `Solid`; an unknown shape throws.
Solid readSolid(const Json& part)
{
    static const std::map<std::string, Solid::Shape, std::less<>> shapes{{"box", Solid::Shape::Box},
        {"cylinder", Solid::Shape::Cylinder}, {"cone", Solid::Shape::Cone}, {"sphere", Solid::Shape::Sphere},
        {"wedge", Solid::Shape::Wedge}, {"poly", Solid::Shape::Polygon}};
    const std::string& name = part["shape"].asText();
    const auto shape = shapes.find(name);
    if (shape == shapes.end())
        throw Error(ErrorKind::InvalidData, "there is no shape \"" + name + "\"");
    Solid solid{.shape = shape->second, .size = toVector(part["size"]), .outline = {}};
    // A single number tapers both axes alike: 0.5 means (0.5, 0.5).
    if (const Json* taper = part.find("taper"))
        solid.taper
            = taper->isList() ? Vec2(toNumber(taper->at(0)), toNumber(taper->at(1))) : Vec2(toNumber(*taper));
    if (const Json* sides = part.find("sides"))
        solid.sides = static_cast<int>(sides->asInteger());
    if (const Json* points = part.find("points"))
        for (const Json& point : points->items())
            solid.outline.emplace_back(toNumber(point.at(0)), toNumber(point.at(1)));
    return solid;
}

/// How far a joint is moved or turned in the course of a clip. It passes the keys that lie on its way, and
/// comes to rest where it turns back.
class Track {
public:
    // A key is a list of share, x, y and z. Without keys the track stays empty and adds nothing to
    // the rest pose.
    Track(const Json* keys, bool loops)
    {
        if (!keys)
            return;
        for (const Json& key : keys->items()) {
            const float share = toNumber(key.at(0));
            // Equal shares would make `slope` divide by zero. Written with a negation, the test
            // refuses NaN too.
            if (!m_keys.empty() && !(share > m_keys.back().share))
                throw Error(ErrorKind::InvalidData, "each key must be later than the one before it");
            m_keys.push_back({share, {toNumber(key.at(1)), toNumber(key.at(2)), toNumber(key.at(3))}});
        }
        // The first and last key keep speed 0, so the movement starts and ends softly. The
        // condition is i + 1 < size because size - 1 would wrap round for an empty list.
        for (size_t i = 1; i + 1 < m_keys.size(); ++i)
            m_keys[i].speed = through(slope(i - 1), slope(i));
        // In a loop the last key runs on into the first, so both get one speed, from the slopes on
        // either side of the seam. That makes sense only if the keys fill the whole clip, from 0
        // to 1.
        if (loops && m_keys.size() > 1 && m_keys.front().share == 0 && m_keys.back().share == 1)
            m_keys.front().speed = m_keys.back().speed = through(slope(m_keys.size() - 2), slope(0));
    }

    // Before the first key and after the last, the value of that key holds.
    Vec3 at(float share) const
    {
        const auto after
            = std::ranges::find_if(m_keys, [share](const Key& key) { return key.share >= share; });
        if (m_keys.empty())
            return Vec3(0);
        if (after == m_keys.begin() || after == m_keys.end())
            return (after == m_keys.end() ? m_keys.back() : m_keys.front()).value;
        const Key &from = after[-1], &to = *after;
        // `way` runs from 0 to 1 between the two keys and `back` from -1 to 0. The term with the
        // speeds is zero at both keys, so their values are met exactly; halfway it adds span *
        // (from.speed - to.speed) / 8.
        const float span = to.share - from.share, way = (share - from.share) / span, back = way - 1;
        return eng::mix(from.value, to.value, ease(Ease::Smooth, way))
            + span * way * back * (from.speed * back + to.speed * way);
    }

private:
    struct Key {
        float share; // of the clip
        Vec3 value, speed{0}; // by share
    };

    Vec3 slope(size_t from) const
    {
        const Key &a = m_keys[from], &b = m_keys[from + 1];
        return (b.value - a.value) / (b.share - a.share);
    }
    /// At a key between two slopes: never so fast that it would shoot past a neighbour.
    static Vec3 through(Vec3 before, Vec3 after)
    {
        // For each axis this is the harmonic mean, which stays below twice the smaller slope: 1
        // and 3 give 1.5, 1 and 100 about 1.98. Slopes of opposite sign, or a flat one, leave 0,
        // so the track rests at its turning point.
        Vec3 speed(0);
        for (int axis = 0; axis < 3; ++axis)
            if (before[axis] * after[axis] > 0)
                speed[axis] = 2 * before[axis] * after[axis] / (before[axis] + after[axis]);
        return speed;
    }

    std::vector<Key> m_keys;
};

/// Puts the parts of a file together, each on the joint that moves it.
class ModelReader {
public:
    // Both Json values are kept by reference and must outlive the reader.
    ModelReader(const Json& file, std::string path, const Json& recolouring)
        : m_file(file)
        , m_path(std::move(path))
        , m_recolouring(recolouring)
    {
    }

    // Call it once: a second call would add to the same model. Joint 0, the body, matches the
    // entry that `m_rests` starts with, and `readPart` extends both lists together, so one number
    // serves for both.
    std::shared_ptr<Model> read()
    {
        m_model->joints.push_back({"", -1, {}});
        if (const Json* outline = m_file.find("outline"))
            m_model->isOutlined = outline->asBool();
        for (const Json& part : m_file["parts"].items())
            placed(part, [&] { readPart(part); });
        for (const Json::Member& clip : m_file["clips"].isNull() ? Json::Object() : m_file["clips"].members())
            placed(clip.value, [&] { readClip(clip.name, clip.value); });
        m_model->bounds = measure();
        return m_model;
    }

private:
    struct Place {
        int joint = 0;
        Mat4 matrix{1}; // in that joint
    };
    /// Where a joint is written to stand. Movements add to these numbers.
    struct Rest {
        Mat4 parent{1}; // the part that it hangs on, in the joint that moves that part
        Vec3 position{0}, angles{0};

        // The movement is added before the parent's matrix applies, so it follows the axes of the
        // part it hangs on: position (0, 2, 0) moved by (0, 0.5, 0) is (0, 2.5, 0) there. The
        // matrix holds only shifts and rotations, which is what lets quat_cast read its rotation.
        JointPose moved(Vec3 way, Vec3 turn) const
        {
            return {Vec3(parent * Vec4(position + way, 1)), glm::quat_cast(parent) * turned(angles + turn),
                false};
        }
    };

    /// Whatever is wrong there is told with its line.
    template <class Call> void placed(const Json& json, Call&& read) const
    {
        try {
            read();
        } catch (const Error& error) {
            throw Error(error.kind(), m_path + ":" + std::to_string(json.line()) + ": " + error.what());
        }
    }

    // A part with a shape gets no joint of its own: its children stay on the same joint, placed by
    // its matrix. A part without one becomes a joint, and its children start afresh from there.
    void readPart(const Json& part)
    {
        const std::string& name = part["name"].asText();
        const Vec3 position = toVector(part["pos"]), angles = vectorOr(part.find("rot"), Vec3(0));
        Place place;
        if (const Json* parent = part.find("parent")) {
            const auto known = m_places.find(parent->asText());
            // Because a parent must come first, each joint stands after its parent in the list;
            // `measure` and `ModelRenderer::place` depend on that.
            if (known == m_places.end())
                throw Error(ErrorKind::InvalidData, name + " stands before its parent " + parent->asText());
            place = known->second;
        }
        if (part.find("shape")) {
            place.matrix = glm::translate(place.matrix, position) * glm::mat4_cast(turned(angles));
            addSolid(part, place);
        } else {
            m_rests.push_back({place.matrix, position, angles});
            m_model->joints.push_back({name, place.joint, m_rests.back().moved(Vec3(0), Vec3(0))});
            place = {static_cast<int>(m_model->joints.size()) - 1, Mat4(1)};
        }
        if (!m_places.emplace(name, place).second)
            throw Error(ErrorKind::InvalidData, "two parts are called " + name);
    }

    void addSolid(const Json& part, const Place& place)
    {
        const Solid solid = readSolid(part);
        // The same solid with outlines of 0 and 1. The difference between matching corners is the
        // growth, so both lists must hold the same triangles in the same order.
        const std::vector<Solid::Triangle> plain = solid.triangles(0), grown = solid.triangles(1);
        const Json* glow = part.find("glow");
        // Each solid takes a new part number, which keeps the hull from joining corners of two
        // solids that touch.
        const Mesh::Paint paint{colourOf(part["color"].asText()), glow ? toNumber(*glow) : 0,
            static_cast<uint8_t>(place.joint), m_solids++};
        for (size_t i = 0; i < plain.size(); ++i) {
            std::array<Mesh::Corner, 3> corners;
            // A corner has w 1 and is shifted by the matrix; growth is a direction with w 0 and is
            // only turned.
            for (size_t k = 0; k < 3; ++k)
                corners[k] = {Vec3(place.matrix * Vec4(plain[i][k], 1)),
                    Vec3(place.matrix * Vec4(grown[i][k] - plain[i][k], 0))};
            m_model->mesh.add(corners, paint);
        }
    }

    /// A recolouring names single colours ("leaf-dark") or whole hues ("leaf").
    Colour colourOf(const std::string& name) const
    {
        // The full name goes first, so a single tone can differ from the rest of its hue.
        if (const Json* other = m_recolouring.find(name))
            return paletteColour(other->asText());
        // Only what follows the last dash is the tone: with "leaf" swapped for "gold", "leaf-dark"
        // becomes "gold-dark".
        const size_t tone = name.rfind('-');
        if (tone != std::string::npos)
            if (const Json* hue = m_recolouring.find(name.substr(0, tone)))
                return paletteColour(hue->asText() + name.substr(tone));
        return paletteColour(name);
    }

    void readClip(const std::string& name, const Json& json)
    {
        constexpr float Longest = 600;
        const float seconds = toNumber(json["sec"]);
        // The negated test also refuses NaN. The upper limit bounds the memory for poses: 600
        // seconds are 36001 for each joint.
        if (!(seconds > 0 && seconds <= Longest))
            throw Error(
                ErrorKind::InvalidData, "clip " + name + " must last more than 0 seconds, and 600 at most");
        const bool loops = json["loop"].asBool();
        ModelClip clip(name, seconds, loops);
        std::vector<uint8_t> joints;
        std::vector<std::pair<Track, Track>> tracks; // where each of them goes, and how it turns
        for (const Json::Member& track : json["keys"].members()) {
            const int joint = m_model->joint(track.name);
            if (joint < 0)
                throw Error(
                    ErrorKind::InvalidData, "clip " + name + " moves " + track.name + ", which is no joint");
            joints.push_back(static_cast<uint8_t>(joint));
            tracks.emplace_back(Track(track.value.find("pos"), loops), Track(track.value.find("rot"), loops));
        }
        // Rounded up, so steps are never longer than 1/60 second: 0.51 seconds need 30.6, hence 31
        // steps. The loop below includes both ends and stores 32 poses.
        const int steps
            = std::max(1, static_cast<int>(std::ceil(clip.seconds() * ModelClip::StepsPerSecond)));
        std::vector<Quat> last(joints.size(), Quat(1, 0, 0, 0));
        for (int step = 0; step <= steps; ++step) {
            const float share = static_cast<float>(step) / static_cast<float>(steps);
            // All joints of one step are stored before the next step, in the order given to
            // `setJoints`; `ModelClip::pose` counts on this layout.
            for (size_t i = 0; i < joints.size(); ++i) {
                const auto& [way, turn] = tracks[i];
                const JointPose pose = m_rests[joints[i]].moved(way.at(share), turn.at(share));
                // A quaternion and its negative are the same rotation, but mixing across the two
                // signs would pass near zero. Flipping by the previous step keeps neighbours
                // close.
                const bool isTurnedOver
                    = glm::dot(last[i], pose.rotation) < 0; // neighbours must allow mixing
                last[i] = isTurnedOver ? -pose.rotation : pose.rotation;
                clip.addPose(pose.position, last[i]);
            }
        }
        clip.setJoints(std::move(joints));
        m_model->clips.push_back(std::move(clip));
    }

    Box measure() const
    {
        std::vector<Mat4> places;
        for (const ModelJoint& joint : m_model->joints) {
            Mat4 matrix = glm::mat4_cast(joint.rest.rotation);
            matrix[3] = Vec4(joint.rest.position, 1);
            // The parent's matrix is already in the list, as parents come first.
            places.push_back(joint.parent < 0 ? matrix : places[static_cast<size_t>(joint.parent)] * matrix);
        }
        constexpr float Most = std::numeric_limits<float>::max();
        Vec3 low(Most), high(-Most);
        for (const MeshVertex& vertex : m_model->mesh.vertices()) {
            const Vec3 corner(places[vertex.joint] * Vec4(vertex.position, 1));
            low = glm::min(low, corner);
            high = glm::max(high, corner);
        }
        return {(low + high) / 2.f, (high - low) / 2.f};
    }

    const Json& m_file;
    const std::string m_path;
    const Json& m_recolouring;
    std::shared_ptr<Model> m_model = std::make_shared<Model>();
    std::unordered_map<std::string, Place> m_places;
    std::vector<Rest> m_rests{{}}; // of all joints
    uint16_t m_solids = 0;
};

} // namespace

// Only one reference is followed: the named file is read for its own parts, even if it names a
// model too.
std::shared_ptr<Model> readModel(const std::string& text, const std::string& path)
{
    const Json file = Json::parseAuthored(text, path);
    const Json* other = file.find("model");
    if (!other)
        return ModelReader(file, path, Json::object()).read();
    const std::string otherPath = "models/" + other->asText() + ".json";
    const Json otherFile = Json::parseAuthored(assetFiles().readText(otherPath), otherPath);
    try {
        return ModelReader(otherFile, otherPath, file["recolour"]).read();
    } catch (const Error& error) {
        // Finds out which file to blame. If the model fails without recolouring too, its own error
        // leaves from here, with its path; otherwise the recolouring is at fault and the error
        // names the file that asked for it.
        ModelReader(otherFile, otherPath, Json::object()).read(); // throws if the model itself is wrong
        throw Error(error.kind(), path + ": " + error.what());
    }
}

namespace {

const AssetLoader<Model> Loader(
    {{"models/", ".json"}}, [](AssetFile& file) { return readModel(file.text(), file.path()); });

} // namespace

} // namespace eng
