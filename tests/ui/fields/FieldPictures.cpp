/*
 * Renders battle and campaign fields to picture files. The entries of `All` pair a name with a
 * function that takes just a path; such a function fills in a `View`, and `draw` then sets up an
 * engine, loads the templates, places a camera and saves what it sees.
 */
#include "Pictures.h"
#include "engine/app/Engine.h"
#include "engine/assets/Asset.h"
#include "engine/objects/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Device.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Canvases.h"

namespace {

using namespace eng;

struct View {
    std::vector<const char*> templates;
    float pitch, size;
    Vec3 at;
    Colour above{0.66f, 0.635f, 0.84f, 1}, below{0.52f, 0.47f, 0.68f, 1};
};

void draw(const std::filesystem::path& file, const View& view)
{
    Engine engine{{}};
    Device device{{"", {1080, 1920}}};
    Renderer renderer{device};
    Camera::setWindowSize({1080, 1920});
    std::vector<Asset<Object>> loads;
    for (const char* name : view.templates)
        loads.push_back(load<Object>(name));
    engine.advance(0.02);
    Scenes::current().active().ambient = view.above;
    Scenes::current().active().shadow = view.below;
    for (const Asset<Object>& loaded : loads)
        copy(*loaded);
    Object& eye = create("Camera");
    eye.setAngles({view.pitch, 0, 0});
    // Steps back 150 units against the viewing direction, so `at` stays in the middle of the
    // picture whatever the pitch.
    eye.setPosition(view.at - eye.forward() * 150.f);
    auto& camera = eye.add<Camera>();
    camera.setSize(view.size);
    // A single template gets an opaque black background; with several, such as the sky and the
    // hub, the picture is cleared to zero alpha.
    camera.setClearColour({0, 0, 0, view.templates.size() > 1 ? 0.f : 1.f});
    for (int i = 0; i < 20; ++i)
        engine.advance(0.02);
    renderer.draw(Canvases::current().inWorld(), Canvases::current().overlays());
    device.savePicture(file);
}

void drawBattlefield(const std::filesystem::path& file)
{
    draw(file, {{"templates/fields/Battlefield"}, 42, 19, {0, 0, 20.6f}});
}

/// A land of the campaign, behind its wall.
template <const char* Land, const char* Wall> void drawLand(const std::filesystem::path& file)
{
    draw(file, {{Land, Wall, "templates/battle/WallFire"}, 42, 19, {0, 0, 20.6f}});
}
// Named arrays with static storage, because a string literal can't be a template argument.
constexpr char Forest[] = "templates/fields/Forest", Highlands[] = "templates/fields/Highlands",
               Lake[] = "templates/fields/Lake", Timber[] = "templates/castle/WallIronwood",
               Stone[] = "templates/castle/WallStone", Frost[] = "templates/castle/WallFrost";

void drawHub(const std::filesystem::path& file)
{
    draw(file,
        {{"templates/fields/Sky", "templates/fields/Hub"}, 30, 23.5f, {0, 4.5f, 0}, {0.68f, 0.62f, 0.84f, 1},
            {0.56f, 0.48f, 0.68f, 1}});
}

const pictures::Register All{{"field-battle", drawBattlefield}, {"field-hub", drawHub},
    {"field-forest", drawLand<Forest, Timber>}, {"field-highlands", drawLand<Highlands, Stone>},
    {"field-lake", drawLand<Lake, Frost>}};

} // namespace
