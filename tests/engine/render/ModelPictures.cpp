/*
 * Lays the models out in a grid seen by one tilted camera and saves a single picture. Each model
 * is scaled by its own bounds and centred in its cell, so size and pivot don't matter.
 */
#include "Pictures.h"
#include "engine/data/Files.h"
#include "engine/objects/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Device.h"
#include "engine/render/MainLight.h"
#include "engine/render/ModelRenderer.h"
#include "engine/render/Renderer.h"

namespace {

using namespace eng;

/// Every model of the game, by name from the upper left.
void drawModels(const std::filesystem::path& file)
{
    constexpr int Columns = 11;
    constexpr float Cell = 6;
    Files files{{}};
    Scenes scenes;
    Scene& scene = scenes.open("Models");
    scenes.setActive(scene);
    Device device({"", {1760, 1760}});
    Renderer renderer(device);
    Object& eye = create("Eye");
    eye.setAngles({36, 0, 0});
    eye.setPosition(eye.forward() * -200.f);
    auto& camera = eye.add<Camera>();
    // Half of the 66 units that eleven cells of 6 take; the window is square, so there is room for
    // eleven rows as well.
    camera.setSize(Cell * Columns / 2);
    camera.setReach(0, 400);
    camera.setClearColour(*Colour::parse("#C2D56C"));
    Object& sun = create("Sun");
    sun.setForward({0.62f, -0.72f, 0.34f});
    sun.add<MainLight>().setFog(1000, 2000);

    int place = 0;
    for (const std::string& path : assetFiles().list("models/*.json")) {
        Object& object = create(path);
        auto& renderer3d = object.add<ModelRenderer>();
        renderer3d.setModel(AssetRef<Model>(readModel(assetFiles().readText(path), path)));
        const Box bounds = renderer3d.bounds();
        const float scale = Cell * 0.42f / glm::length(bounds.extents);
        // Place 12 is column 1 of row 1: x is 1.5 / 11 and y is 1 - 1.5 / 11. The depth of 200
        // equals the eye's distance from the origin.
        const Vec3 cell = camera.viewportToWorld({(static_cast<float>(place % Columns) + 0.5f) / Columns,
            1 - (static_cast<float>(place / Columns) + 0.5f) / Columns, 200});
        object.setLocalScale(Vec3(scale));
        object.setAngles({0, 200, 0});
        // The centre is scaled and turned like the model before it is taken off, which puts the
        // middle of the bounds on the cell.
        object.setPosition(cell - object.rotation() * (bounds.centre * scale));
        ++place;
    }
    renderer.draw({}, {});
    device.savePicture(file);
}

const pictures::Register All{{"render-models", drawModels}};

} // namespace
