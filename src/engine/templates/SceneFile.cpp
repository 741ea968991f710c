/*
 * Opens loaded scene files as living scenes and closes scenes again, both as tasks spread over
 * frames. `loadScene` waits for the asset, lets `open` copy its objects into a new scene, and ends
 * only after the next update step.
 */
#include "engine/templates/SceneFile.h"

#include "engine/assets/Asset.h"
#include "engine/tasks/Wait.h"

#include <algorithm>

namespace eng {

namespace {

constexpr std::string_view Folder = "scenes/";

Scene& open(const SceneFile& file, std::string_view name, SceneMode mode)
{
    Scenes& scenes = Scenes::current();
    Scene& scene = scenes.open(name);
    scene.ambient = file.ambient.value_or(scene.ambient);
    scene.shadow = file.shadow.value_or(scene.shadow);
    if (mode == SceneMode::Replace) {
        // The new scene is open and active before the others are closed.
        scenes.setActive(scene);
        for (const auto& other : scenes.all())
            if (other.get() != &scene)
                scenes.close(*other);
    }
    // The asset keeps its own tree, so a copy is woken and the file can be opened again.
    auto holder = createAsleep(name);
    copyAsleep(*file.holder, *holder);
    wakeChildren(std::move(holder), scene);
    return scene;
}

} // namespace

Task<Handle<Scene>> loadScene(std::string name, SceneMode mode, std::function<void(float)> tell)
{
    if (!name.starts_with(Folder))
        name.insert(0, Folder);
    const Asset<SceneFile> file = load<SceneFile>(name);
    // Waits at least once, even for a loaded file, so that opening falls into the early step.
    do {
        co_await next(FramePoint::Early);
        if (tell)
            tell(file.progress());
    } while (file.state() == AssetState::Running);
    // "scenes/world/Hub" opens as "Hub".
    const Handle<Scene> scene = &open(*file, name.substr(name.rfind('/') + 1), mode);
    Scenes::current().loaded.tell(scene);
    co_await next(FramePoint::Update);
    co_return scene;
}

Task<bool> unloadScene(Handle<Scene> scene)
{
    Scenes& scenes = Scenes::current();
    // A scene counts as another only while it is loaded.
    const auto isOther = [&](const auto& other) { return other->isLoaded() && scene != other.get(); };
    if (!scene || std::none_of(scenes.all().begin(), scenes.all().end(), isOther))
        co_return false;
    scenes.close(*scene);
    co_await next(FramePoint::End);
    co_return true;
}

} // namespace eng
