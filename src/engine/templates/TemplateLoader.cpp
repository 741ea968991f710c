#include "engine/assets/AssetLoader.h"
#include "engine/templates/TemplateBuilder.h"

namespace eng {

namespace {

std::shared_ptr<void> readText(AssetFile& file)
{
    return std::make_shared<TemplateText>(file);
}

std::shared_ptr<void> build(const std::shared_ptr<void>& read, AssetFile& file)
{
    const auto& text = *static_cast<const TemplateText*>(read.get());
    TemplateBuilder builder(text, file);
    auto root = builder.build(text.xml().root());
    if (root->name() == "Object")
        root->setName(file.address().substr(file.address().rfind('/') + 1));
    return makeTemplate(std::move(root), builder.ids());
}

const bool Registered = [] {
    AssetKind::all().push_back({typeid(Object), {{"templates/", ".xml"}}, readText, build, {}});
    return true;
}();

} // namespace

} // namespace eng
