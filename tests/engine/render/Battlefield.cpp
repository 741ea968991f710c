/*
 * Fills the active scene with one frozen moment of a fight, placed by constants and repeatable
 * arithmetic so that each run arranges it alike. The constructor sets light and camera, then runs
 * the add steps in an order that matters: addEnemies stores the boss's heart, which addShots and
 * addEffects aim at. Models pass through add, which takes them from a cache, places them and may
 * pose or tint them; ground, particles, line and disc are created directly. Path, slope and field
 * borders are shared formulas or matching numbers, so a change to one must reach the others.
 */
#include "engine/render/Battlefield.h"

#include "engine/data/Files.h"
#include "engine/objects/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/DiscRenderer.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MainLight.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ModelRenderer.h"
#include "engine/render/Palette.h"
#include "engine/render/ParticleEffect.h"

using namespace eng;

namespace {

const PropertyId HitColour("_HitColor");
// Alpha is the share of the body's colour that the tint replaces; at 0 the material is left alone.
constexpr Colour Frozen{0.6f, 0.87f, 1, 0.6f}, Struck{1, 0.97f, 0.9f, 0.78f};

// Must begin with a brace: add and model tell a description from a file name by that first
// character.
constexpr const char* Tuft = R"({"outline": false, "parts": [
    {"name": "a", "shape": "cone", "size": [0.22, 0.6, 0.22], "pos": [0, 0.3, 0], "rot": [0, 0, 12], "color": "leaf-dark", "sides": 4},
    {"name": "b", "shape": "cone", "size": [0.2, 0.75, 0.2], "pos": [0.16, 0.35, 0], "rot": [0, 0, -10], "color": "leaf", "sides": 4}]})";
constexpr const char* Stalks = R"({"outline": false, "parts": [
    {"name": "a", "shape": "cone", "size": [0.3, 1.2, 0.3], "pos": [0, 0.6, 0], "rot": [4, 0, 7], "color": "gold", "sides": 4},
    {"name": "b", "shape": "cone", "size": [0.26, 1.0, 0.26], "pos": [0.3, 0.5, 0.1], "rot": [0, 0, -8], "color": "gold-dark", "sides": 4}]})";

// Eases from 0 at one bound to 1 at the other and stays flat outside them; a quarter of the way
// gives 0.16, halfway 0.5. The bounds must differ, as their distance is the divisor.
float smooth(float from, float to, float x)
{
    const float share = std::clamp((x - from) / (to - from), 0.f, 1.f);
    return share * share * (3 - 2 * share);
}

// The x of the path's middle: straight at 0 up to z = 4, then swinging ever wider until the full
// 2.2 units to either side apply from z = 14.
float pathAt(float z)
{
    return std::sin(z * 0.13f + 0.6f) * 2.2f * smooth(4, 14, z);
}

// Flat within 10.5 units of the middle, then rising by 0.18 a unit on both sides: x = -12.5 gives
// 0.36.
float heightAt(float x)
{
    return std::max(0.f, std::abs(x) - 10.5f) * 0.18f;
}

/// The same on every run.
class Chance {
public:
    float next()
    {
        // The product needs 64 bits before the remainder is taken. The first draw is 11 * 16807 =
        // 184877, which returns about 0.00009.
        m_state = m_state * 16807 % 2147483647;
        return static_cast<float>(static_cast<double>(m_state) / 2147483647);
    }

private:
    // Must not start at 0 or a multiple of the modulus, or each draw would be 0.
    uint64_t m_state = 11;
};

// A value from -0.5 to 0.5 that depends on nothing but its arguments, so cells that share a corner
// compute the same shift for it. The kind separates uses: 1 and 2 move corners, 3 and 4 vary
// colours.
float scatter(int column, int row, int kind)
{
    const double s = std::sin(column * 127.1 + row * 311.7 + kind * 74.7) * 43758.5453;
    return static_cast<float>(s - std::floor(s) - 0.5);
}

Colour groundColour(float x, float z, float chance)
{
    const auto blend = [](Colour a, Colour b, float share) { return a * (1 - share) + b * share; };
    const Colour light = *Colour::parse("#C2D56C"), dark = *Colour::parse("#A4C557");
    const float waves = 0.5f + 0.5f * std::sin(x * 0.35f + z * 0.21f) * std::cos(z * 0.17f - x * 0.1f);
    Colour colour = blend(light, dark, smooth(0.2f, 0.8f, waves));
    // Chance moves the border by up to 0.45 units, which makes the path's edge ragged. The path
    // colour is full within 2.4 of the middle and gone at 3.1.
    const float fromPath = std::abs(x - pathAt(z) + chance * 0.9f);
    colour = blend(colour, *Colour::parse("#EFDDA2"), 1 - smooth(2.4f, 3.1f, fromPath));
    // The two fields, left and right, enclose the areas where addPlants sows its stalks; keep both
    // in step.
    if (std::abs(x) > 7.5f && ((z > 12 && z < 24 && x < 0) || (z > 25 && z < 37 && x > 0)))
        colour = blend(colour, *Colour::parse("#F0C650"), 0.85f);
    return colour * (1 + chance * 0.07f);
}

} // namespace

Battlefield::Battlefield()
{
    Scene& scene = Scenes::current().active();
    scene.ambient = {0.66f, 0.635f, 0.84f, 1};
    scene.shadow = {0.52f, 0.47f, 0.68f, 1};
    Object& sun = create("Sun");
    sun.setForward({0.66f, -0.62f, 0.34f});
    sun.add<MainLight>().setHazeColour({1, 0.745f, 0.275f, 0.25f});

    Object& camera = create("Camera");
    camera.setAngles({42, 0, 0});
    // Steps back along the view from (0, 0, 20.6), which keeps that point in the centre of the
    // picture. The angles must be set first, because forward() follows from them.
    camera.setPosition(Vec3(0, 0, 20.6f) - camera.forward() * 150.f);
    m_camera = &camera.add<Camera>();
    m_camera->setSize(19);

    addGround();
    addTrees();
    addPlants();
    // Has to run before the shots and effects, since until then the boss's heart is still at the
    // origin.
    addCastle();
    addEnemies();
    addShots();
    addEffects();
}

// Loads a model once for each pair of name and recolouring. A name that begins with a brace is
// itself the description; a plain one is read from its file; with a recolouring, a small
// description is composed, such as {"model": "tree", "recolour": {"leaf": "gold"}}. Text that
// begins with a brace is read without its recolouring.
std::shared_ptr<Model> Battlefield::model(const std::string& name, const char* recolour)
{
    // The reference points into the map, so assigning to it below also fills the cache.
    std::shared_ptr<Model>& known = m_models[name + (recolour ? recolour : "")];
    if (!known && name.starts_with("{"))
        known = readModel(name, "a plant");
    else if (!known)
        known = readModel(recolour ? R"({"model": ")" + name + R"(", "recolour": )" + recolour + "}"
                                   : assetFiles().readText("models/" + name + ".json"),
            name);
    return known;
}

// The second number of the place is the world's z; the height comes from the look.
ModelRenderer& Battlefield::add(const std::string& name, Vec2 place, const Look& look)
{
    Object& object = create(name.starts_with("{") ? "Plant" : name);
    object.setPosition({place.x, look.height, place.y});
    object.setAngles({0, look.yaw, 0});
    object.setLocalScale(Vec3(look.scale));
    auto& renderer = object.add<ModelRenderer>();
    renderer.setModel(AssetRef<Model>(model(name, look.recolour)));
    renderer.setOutline(look.outline);
    if (look.clip) {
        // The model must have a clip of this name, as the pointer is used unchecked. Time is a
        // share, so 0.3 of a clip of 2 seconds poses it at 0.6 seconds.
        const ModelClip* clip = renderer.model()->clip(look.clip);
        clip->pose(look.time * clip->seconds(), renderer.pose());
    }
    // The tint goes into materials of this renderer's own, so others that show the same cached
    // model keep their colours.
    if (look.hit.a > 0)
        renderer.own()->setColour(HitColour, look.hit);
    return renderer;
}

void Battlefield::addGround()
{
    // 20 by 37 cells of 2.2 units cover x from -22 to 22 and z from -16 to 65.4, before the
    // corners are shifted by up to 0.77.
    constexpr float Step = 2.2f, Left = -22, Near = -16;
    const auto corner = [](int column, int row) {
        const float x = Left + (static_cast<float>(column) + scatter(column, row, 1) * 0.7f) * Step;
        const float z = Near + (static_cast<float>(row) + scatter(column, row, 2) * 0.7f) * Step;
        return Vec3(x, heightAt(x), z);
    };
    auto mesh = std::make_shared<Mesh>();
    const auto facet = [&](Vec3 a, Vec3 b, Vec3 c, float chance) {
        // One colour for the whole triangle, taken at its centre, gives the ground its flat
        // facets.
        const Vec3 centre = (a + b + c) / 3.f;
        mesh->add(a, b, c, groundColour(centre.x, centre.z, chance));
    };
    for (int column = 0; column < 20; ++column)
        for (int row = 0; row < 37; ++row) {
            const Vec3 a = corner(column, row), b = corner(column + 1, row), c = corner(column + 1, row + 1),
                       d = corner(column, row + 1);
            const float first = scatter(column, row, 3), second = scatter(column, row, 4);
            // The diagonal alternates like a chessboard, so the cells don't all lean one way. All
            // four triangles keep the same winding; swapping two corners would turn a facet face
            // down.
            if ((column + row) % 2) {
                facet(a, c, b, first);
                facet(a, d, c, second);
            } else {
                facet(a, d, b, first);
                facet(b, d, c, second);
            }
        }
    auto& ground = create("Ground").add<MeshRenderer>();
    ground.setMesh(mesh);
    ground.setOutline(0);
}

void Battlefield::addTrees()
{
    struct Tree {
        const char* name;
        float x, z, scale;
        const char* recolour = nullptr;
        // Left empty, the yaw is worked out from the place: the tree at (-9.8, 9) gets -362.6 +
        // 477 = 114.4 degrees. It varies from tree to tree yet stays the same on each run.
        std::optional<float> yaw = {};
    };
    constexpr const char* Autumn = R"({"leaf": "gold"})";
    const Tree trees[] = {{"tree", -9.8f, 9, 1}, {"tree", -10.8f, 28, 1.15f, Autumn},
        {"tree", -9.4f, 32, 0.9f}, {"pine", -10.6f, 37, 1.1f}, {"pine", -9, 42, 1.25f},
        {"pine", -11, 46, 1.3f}, {"tree", 10.3f, 13, 1.1f, Autumn}, {"tree", 9.4f, 17.5f, 0.85f},
        {"tree", 10.9f, 22, 1.1f}, {"pine", 10.2f, 40, 1.15f}, {"pine", 8.6f, 45, 1.3f},
        {"pine", 10.9f, 49, 1.3f}, {"pine", -7.4f, 50, 1.3f}, {"rock", -9.2f, 25, 0.9f},
        {"rock", 8.9f, 9, 0.8f}, {"rock", 4.9f, 33, 0.6f}, {"hay", -9.4f, 15, 0.9f, nullptr, 20},
        {"hay", -8.1f, 18.5f, 0.9f, nullptr, -30}, {"hay", 9.6f, 29, 0.9f, nullptr, 60},
        {"cart", 9.3f, 33.4f, 0.9f, nullptr, -140}, {"fence", -8.3f, 26.6f, 0.95f, nullptr, 12},
        {"fence", 8.9f, 24.4f, 0.95f, nullptr, -14}};
    for (const Tree& tree : trees)
        add(tree.name, {tree.x, tree.z},
            {.yaw = tree.yaw.value_or(std::fmod(tree.x * 37 + tree.z * 53, 360.f)),
                .scale = tree.scale,
                .height = heightAt(tree.x),
                .recolour = tree.recolour});
}

// Tufts and stalks draw from one sequence, and a rejected place uses up fewer draws than an
// accepted one. Changing a count, a range or a condition therefore moves the plants that come
// after it.
void Battlefield::addPlants()
{
    Chance chance;
    for (int i = 0; i < 44; ++i) {
        const float x = (chance.next() - 0.5f) * 21, z = 4 + chance.next() * 42;
        // Keeps tufts off the path, whose colour ends about 3.1 from its middle, and out of the
        // fields. Below 8 the ground is flat, so no height is needed. Fewer than 44 remain.
        if (std::abs(x - pathAt(z)) > 3.2f && std::abs(x) < 8)
            add(Tuft, {x, z}, {.yaw = chance.next() * 360, .scale = 0.8f + chance.next() * 0.5f});
    }
    for (int i = 0; i < 150; ++i) {
        const bool isLeft = chance.next() < 0.5f;
        const float x = (isLeft ? -1.f : 1.f) * (7.9f + chance.next() * 4.2f);
        const float z = (isLeft ? 12.4f : 25.4f) + chance.next() * 11.2f;
        // The places of the three hay bales and the cart in addTrees; stalks stay 1.8 units clear
        // of them. Move them together.
        const Vec2 others[] = {{-9.4f, 15}, {-8.1f, 18.5f}, {9.6f, 29}, {9.3f, 33.4f}};
        if (std::all_of(std::begin(others), std::end(others),
                [&](Vec2 other) { return glm::distance(other, Vec2(x, z)) > 1.8f; }))
            add(Stalks, {x, z},
                {.yaw = chance.next() * 90, .scale = 0.75f + chance.next() * 0.5f, .height = heightAt(x)});
    }
}

void Battlefield::addCastle()
{
    for (const float x : {-9.f, -3.f, 3.f, 9.f})
        add("wall", {x, 0}, {.outline = 0.83f});
    for (const float x : {-10.6f, 10.6f})
        add("gate-tower", {x, -2.4f}, {.scale = 0.86f, .outline = 0.83f});
    // Heights of 4.2 and 4.25 raise the ballista and the heroes above the walls' row near z = 0.
    add("ballista", {0, -0.5f}, {.yaw = -7, .scale = 1.02f, .height = 4.2f, .clip = "attack", .time = 0.3f});
    const auto hero = [&](const char* name, float x, float yaw, const char* clip, float time,
                          const char* recolour = nullptr) {
        add(name, {x, -0.5f},
            {.yaw = yaw, .scale = 1.08f, .height = 4.25f, .clip = clip, .time = time, .recolour = recolour});
    };
    hero("hero-archer", -7.3f, 8, "attack", 0.3f);
    hero("hero-mage", 4.5f, -14, "attack", 0.5f);
    hero("commander", -4.6f, 0, "idle", 0.3f);
    // The recolouring gives this archer a cache entry of its own, so the first one keeps its
    // colours.
    hero("hero-archer", 7.2f, -12, "attack", 0.1f, R"({"leaf": "coral", "coral": "cream", "fire": "wood"})");
    add("trap-spikes", {-4, 11.6f}, {.scale = 0.95f, .clip = "attack", .time = 0.3f});
    add("barrel", {8.4f, 10.8f}, {.scale = 0.95f});
}

void Battlefield::addEnemies()
{
    struct Enemy {
        const char* name;
        float x, z, time;
        const char* clip = "walk";
        Colour hit{0, 0, 0, 0};
    };
    const Enemy enemies[] = {{"boss", 0.4f, 32.2f, 0.1f}, {"brute", -6.4f, 28.6f, 0.3f},
        {"healer", 5.4f, 30.6f, 0.3f}, {"healer", -5.2f, 37.5f, 0.7f}, {"grunt", -2.9f, 24.9f, 0.4f},
        {"grunt", -6.2f, 23.4f, 0.7f}, {"grunt", -4.4f, 21.4f, 0.9f}, {"grunt", 3.2f, 25.6f, 0.2f},
        {"grunt", 5.5f, 24.6f, 0.6f}, {"grunt", -0.6f, 42, 0.2f}, {"grunt", 2.6f, 43, 0.5f},
        {"grunt", -3.6f, 42.6f, 0.8f}, {"grunt", 5.2f, 44.2f, 0.1f}, {"grunt", -2.2f, 46.5f, 0.4f},
        {"grunt", 3.9f, 47, 0.3f}, {"grunt", -6.4f, 45.5f, 0.9f}, {"grunt", 3, 19.6f, 0.1f, "walk", Frozen},
        {"grunt", 5, 18.2f, 0.5f, "walk", Frozen}, {"grunt", 7, 19.9f, 0.8f, "walk", Frozen},
        {"grunt", 5.3f, 21.4f, 0.3f, "walk", Frozen}, {"runner", 0.6f, 13.2f, 0.1f},
        {"runner", 2.9f, 10.4f, 0.6f}, {"runner", -7.2f, 13.6f, 0.35f}, {"runner", 6.4f, 13.4f, 0.2f},
        {"runner", -3.9f, 12.2f, 0.25f, "die", Struck}, {"archer", -6.6f, 33.6f, 0.2f},
        {"archer", 7.9f, 27.6f, 0.2f}, {"grunt", -6.9f, 18, 0.22f, "die"},
        {"grunt", -2.7f, 18.4f, 0.2f, "die"}, {"grunt", -4.6f, 16.4f, 0.3f, "die", Struck},
        {"grunt", 6, 6.6f, 0.5f, "attack"}, {"grunt", 2.4f, 6.9f, 0.35f, "attack"}};
    for (const Enemy& enemy : enemies) {
        const ModelRenderer& shown = add("enemy-" + std::string(enemy.name), {enemy.x, enemy.z},
            {.yaw = 180 - enemy.x * 2.2f,
                .scale = 0.98f,
                .clip = enemy.clip,
                .time = enemy.time,
                .hit = enemy.hit});
        // Compares text, where two plain pointers would compare addresses. The heart is a fixed
        // offset from the hips joint, so it follows the pose, scale and yaw that add has just
        // applied; the final 1 lets the matrix move the point as well as turn it.
        if (enemy.name == std::string_view("boss"))
            m_bossHeart = Vec3(shown.jointMatrix(shown.joint("hips")) * Vec4(0, 2.15f, 1.62f, 1));
    }
}

void Battlefield::addShots()
{
    const auto shot = [this](const char* name, Vec3 from, Vec3 to, float share, float scale = 1,
                          const char* recolour = nullptr) {
        // The second arrow, at 0.6 of its way, stands at (-6.52, 3.6, 14.2) with a yaw of about 2
        // degrees. Yaw alone follows the line, so a falling shot still lies level.
        const Vec3 place = eng::mix(from, to, share);
        const float yaw = toDegrees(std::atan2(to.x - from.x, to.z - from.z));
        add(name, {place.x, place.z}, {.yaw = yaw, .scale = scale, .height = place.y, .recolour = recolour});
    };
    // Starts where the aim line in addEffects starts and heads for the same heart, so the arrow
    // lies on that line.
    shot("arrow", {-0.25f, 6, 2.5f}, m_bossHeart, 0.62f, 1.9f, R"({"coral": "fire", "cream": "gold"})");
    shot("arrow", {-7, 6, 1}, {-6.2f, 2, 23}, 0.6f);
    shot("arrow", {7, 6, 1}, {5.6f, 2, 24}, 0.34f);
    shot("magic-bolt", {5, 7.5f, 0}, {-4.4f, 1.5f, 21}, 0.42f, 0.9f);
}

void Battlefield::addEffects()
{
    const auto effect = [](Vec3 place, std::vector<ParticleEmitter> emitters, float seconds) {
        Object& object = create("Effect");
        object.setPosition(place);
        auto& particles = object.add<ParticleEffect>();
        particles.setEmitters(std::move(emitters));
        particles.play();
        // Ages the effect in small steps to the chosen moment, so the first picture already shows
        // its pieces flying.
        for (float time = 0; time < seconds; time += 0.01f)
            particles.advance(0.01f);
    };
    const auto hues = [](std::initializer_list<const char*> names) {
        std::vector<Colour> colours;
        for (const char* name : names)
            colours.push_back(paletteColour(name));
        return colours;
    };
    const auto flash = [&](const char* hue, float size, int points, float ink) {
        return ParticleEmitter{.shape = ParticleShape::Star,
            .colours = hues({hue}),
            .burst = 1,
            .size = Vec2(size),
            .ink = ink,
            .points = points,
            .dent = 0.64f};
    };
    // Strength becomes the colour's alpha, whereas flash uses its hue unchanged.
    const auto glow = [&](const char* hue, float size, float strength) {
        return ParticleEmitter{.shape = ParticleShape::Glow,
            .colours = {paletteColour(hue).withAlpha(strength)},
            .burst = 1,
            .size = Vec2(size)};
    };
    // A blast among the dying grunts: three stars shrink from dark to light around one centre, and
    // the outermost alone has ink.
    effect({-4.7f, 1.1f, 18.4f},
        {glow("fire", 5.2f, 0.5f), flash("fire-dark", 1.68f, 11, 0.1f), flash("fire", 1.3f, 10, 0),
            flash("gold-light", 0.84f, 8, 0),
            {.colours = hues({"fire", "gold", "night", "fire-dark"}),
                .burst = 18,
                .size = Vec2(0.14f, 0.42f),
                .speed = Vec2(10, 26),
                .spin = 360,
                .ink = 0.05f}},
        0.12f);
    // Lies in the middle of the four grunts tinted as frozen.
    effect({5, 0.3f, 19.6f},
        {glow("sky", 4.2f, 0.15f),
            {.colours = hues({"sky-light", "sky"}),
                .burst = 14,
                .size = Vec2(0.2f, 0.32f),
                .speed = Vec2(20, 40),
                .spread = 90,
                .ink = 0.05f}},
        0.1f);
    effect(m_bossHeart, {glow("gold", 3, 0.62f)}, 0.1f);

    auto& aim = create("Aim").add<LineRenderer>();
    aim.setEnds({-0.25f, 6, 2.5f}, m_bossHeart);
    aim.setColour(paletteColour("cream-light").withAlpha(0.5f));
    Object& target = create("Target");
    target.setPosition({2.5f, 0, 14.5f});
    auto& disc = target.add<DiscRenderer>();
    disc.setRadius(2);
    disc.setColour(paletteColour("fire").withAlpha(0.35f));
}
