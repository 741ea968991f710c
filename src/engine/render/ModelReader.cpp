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

/// The values of a joint's movement at a share of its clip: each key is left and reached at rest.
Vec3 valueAt(const Json* keys, float share)
{
    if (!keys || keys->size() == 0)
        return Vec3(0);
    const auto valueOf
        = [](const Json& key) { return Vec3(toNumber(key.at(1)), toNumber(key.at(2)), toNumber(key.at(3))); };
    size_t after = 0;
    while (after < keys->size() && toNumber(keys->at(after).at(0)) < share)
        ++after;
    if (after == 0 || after == keys->size())
        return valueOf(keys->at(after == 0 ? 0 : after - 1));
    const Json &from = keys->at(after - 1), &to = keys->at(after);
    const float way = (share - toNumber(from.at(0))) / (toNumber(to.at(0)) - toNumber(from.at(0)));
    return eng::mix(valueOf(from), valueOf(to), ease(Ease::Smooth, way));
}

/// Puts the parts of a file together, each on the joint that moves it.
class ModelReader {
public:
    ModelReader(const Json& file, std::string path, const Json& recolouring)
        : m_file(file)
        , m_path(std::move(path))
        , m_recolouring(recolouring)
    {
    }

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

    void readPart(const Json& part)
    {
        const std::string& name = part["name"].asText();
        const Vec3 position = toVector(part["pos"]), angles = vectorOr(part.find("rot"), Vec3(0));
        Place place;
        if (const Json* parent = part.find("parent")) {
            const auto known = m_places.find(parent->asText());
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
        const std::vector<Solid::Triangle> plain = solid.triangles(0), grown = solid.triangles(1);
        const Json* glow = part.find("glow");
        const Mesh::Paint paint{colourOf(part["color"].asText()), glow ? toNumber(*glow) : 0,
            static_cast<uint8_t>(place.joint), m_solids++};
        for (size_t i = 0; i < plain.size(); ++i) {
            std::array<Mesh::Corner, 3> corners;
            for (size_t k = 0; k < 3; ++k)
                corners[k] = {Vec3(place.matrix * Vec4(plain[i][k], 1)),
                    Vec3(place.matrix * Vec4(grown[i][k] - plain[i][k], 0))};
            m_model->mesh.add(corners, paint);
        }
    }

    /// A recolouring names single colours ("leaf-dark") or whole hues ("leaf").
    Colour colourOf(const std::string& name) const
    {
        if (const Json* other = m_recolouring.find(name))
            return paletteColour(other->asText());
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
        if (!(seconds > 0 && seconds <= Longest))
            throw Error(
                ErrorKind::InvalidData, "clip " + name + " must last more than 0 seconds, and 600 at most");
        ModelClip clip(name, seconds, json["loop"].asBool());
        std::vector<uint8_t> joints;
        for (const Json::Member& track : json["keys"].members()) {
            const int joint = m_model->joint(track.name);
            if (joint < 0)
                throw Error(
                    ErrorKind::InvalidData, "clip " + name + " moves " + track.name + ", which is no joint");
            joints.push_back(static_cast<uint8_t>(joint));
        }
        const int steps
            = std::max(1, static_cast<int>(std::ceil(clip.seconds() * ModelClip::StepsPerSecond)));
        std::vector<Quat> last(joints.size(), Quat(1, 0, 0, 0));
        for (int step = 0; step <= steps; ++step) {
            const float share = static_cast<float>(step) / static_cast<float>(steps);
            for (size_t i = 0; i < joints.size(); ++i) {
                const Json& keys = json["keys"].members()[i].value;
                const JointPose pose = m_rests[joints[i]].moved(
                    valueAt(keys.find("pos"), share), valueAt(keys.find("rot"), share));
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

std::shared_ptr<Model> readModel(const std::string& text, const std::string& path)
{
    const Json file = Json::parseAuthored(text, path);
    const Json* other = file.find("model");
    if (!other)
        return ModelReader(file, path, Json::object()).read();
    const std::string otherPath = "models/" + other->asText() + ".json";
    const Json otherFile = Json::parseAuthored(assetFiles().readText(otherPath), otherPath);
    return ModelReader(otherFile, otherPath, file["recolour"]).read();
}

namespace {

const AssetLoader<Model> Loader(
    {{"models/", ".json"}}, [](AssetFile& file) { return readModel(file.text(), file.path()); });

} // namespace

} // namespace eng
