/*
 * Measures a drawn frame with 256 posed enemies, at quality 2 and at quality 0. The files, scenes,
 * device and renderer are set up by hand without an engine, in the order in which they need each
 * other. A timed frame poses all enemies, draws and waits for the device; the best of 20 is the
 * result, so the costs of the first frame drop out.
 */
#include "Measure.h"
#include "engine/data/Files.h"
#include "engine/objects/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Device.h"
#include "engine/render/MainLight.h"
#include "engine/render/ModelRenderer.h"
#include "engine/render/Renderer.h"

namespace {

using namespace eng;

/// The best of several frames with 256 walking enemies on a phone's screen. Where no graphics card is, the
/// processor draws them.
double frameMicroseconds(int quality)
{
    Files files{{}};
    Scenes scenes;
    scenes.setActive(scenes.open("Field"));
    Device device({"", {1080, 1920}});
    Renderer renderer(device);
    renderer.setQuality(quality);
    Object& eye = create("Camera");
    eye.setAngles({42, 0, 0});
    // Goes back 150 along the line of sight from the ground at z = 20.6, so that this point stays
    // in the middle of the picture whatever the angles are.
    eye.setPosition(Vec3(0, 0, 20.6f) - eye.forward() * 150.f);
    eye.add<Camera>().setSize(19);
    Object& sun = create("Sun");
    sun.setForward({0.66f, -0.62f, 0.34f});
    sun.add<MainLight>();

    std::vector<ModelRenderer*> enemies;
    std::vector<std::shared_ptr<Model>> kinds;
    for (const char* kind : {"grunt", "runner", "archer", "brute", "healer", "shield", "dodger", "flyer"}) {
        const std::string path = std::string("models/enemy-") + kind + ".json";
        kinds.push_back(readModel(assetFiles().readText(path), path));
    }
    for (int i = 0; i < 256; ++i) {
        Object& enemy = create("Enemy");
        // 16 rows of 16: x from -7.5 to 7.5, z from 5 to 5 + 15 * 2.5 = 42.5. The division has to
        // stay one of integers, or the rows would slant.
        enemy.setPosition({static_cast<float>(i % 16) - 7.5f, 0, 5 + static_cast<float>(i / 16) * 2.5f});
        enemies.push_back(&enemy.add<ModelRenderer>());
        // With 8 kinds there are 32 enemies of each.
        enemies.back()->setModel(AssetRef<Model>(kinds[static_cast<size_t>(i) % kinds.size()]));
        enemies.back()->own(); // in the game each flashes by itself when it is hit
    }
    double best = 1e9;
    for (int frame = 0; frame < 20; ++frame)
        best = std::min(best, bench::timeOf<std::micro>([&] {
            // All eight models need a clip called walk. The poses go from 0 to 19 / 30 = 0.63, so
            // they differ from frame to frame.
            for (ModelRenderer* enemy : enemies)
                enemy->model()->clip("walk")->pose(static_cast<float>(frame) / 30, enemy->pose());
            renderer.draw({}, {});
            // Within the timed call, so that the work of drawing is counted and not just its
            // request.
            device.finish();
        }));
    return best;
}

const bench::Register All{{"frame_with_drawing_us", "us", [] { return frameMicroseconds(2); }},
    {"frame_low_quality_us", "us", [] { return frameMicroseconds(0); }}};

} // namespace
