/*
 * Registers two kinds of asset, templates and scenes, each loaded in two steps. readText turns the
 * file into a TemplateText, and the second step, build or buildScene, gets that text as an untyped
 * pointer and makes the objects from it with a TemplateBuilder.
 */
#include "engine/assets/AssetLoader.h"
#include "engine/templates/SceneFile.h"
#include "engine/templates/TemplateBuilder.h"

namespace eng {

namespace {

std::shared_ptr<void> readText(AssetFile& file)
{
    return std::make_shared<TemplateText>(file);
}

std::shared_ptr<void> build(const std::shared_ptr<void>& read, AssetFile& file)
{
    // The cast holds because both kinds are registered with readText, whose result is a
    // TemplateText.
    const auto& text = *static_cast<const TemplateText*>(read.get());
    TemplateBuilder builder(text, file);
    auto root = builder.build(text.xml().root());
    // A root called "Object" takes the last part of the address, "Tree" for "plants/Tree"; without
    // a slash, npos + 1 is 0 and the whole address becomes the name.
    if (root->name() == "Object")
        root->setName(file.address().substr(file.address().rfind('/') + 1));
    return makeTemplate(std::move(root), builder.ids());
}

std::shared_ptr<void> buildScene(const std::shared_ptr<void>& read, AssetFile& file)
{
    const auto& text = *static_cast<const TemplateText*>(read.get());
    const XmlPlace place = text.xml().root("scene");
    auto scene = std::make_shared<SceneFile>();
    for (const auto& [name, value] : place.attributes()) {
        if (name != "ambient" && name != "shadow")
            place.fail("a scene has no \"" + std::string(name) + "\"");
        place.attempt([&, text = value] {
            (name == "ambient" ? scene->ambient : scene->shadow).emplace().setText(text);
        });
    }
    scene->holder = TemplateBuilder(text, file).build(place);
    return scene;
}

const bool AreRegistered = [] {
    AssetKind::all().push_back({typeid(Object), {{"templates/", ".xml"}}, readText, build, {}});
    AssetKind::all().push_back({typeid(SceneFile), {{"scenes/", ".xml"}}, readText, buildScene, {}});
    return true;
}();

} // namespace

} // namespace eng
