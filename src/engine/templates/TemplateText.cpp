/*
 * Walks the whole XML tree in the constructor, collects the templates that its "use" elements name
 * and asks for them to be loaded, so that used only has to look them up later.
 */
#include "engine/templates/TemplateText.h"

#include "engine/assets/AssetLoader.h"
#include "engine/assets/Assets.h"

namespace eng {

TemplateText::TemplateText(AssetFile& file)
    : m_xml(file.path(), file.text())
{
    findUsed(m_xml.root(), file);
    for (auto& [address, used] : m_used)
        file.need(used);
}

void TemplateText::findUsed(const XmlPlace& place, AssetFile& file)
{
    if (place.name() == "use") {
        const std::string address = place.text("template");
        if (known(address)) // else the builder tells it with all other mistakes
            m_used.try_emplace(address, address);
    }
    for (const XmlPlace& child : place.children())
        findUsed(child, file);
}

const Object& TemplateText::used(const XmlPlace& place) const
{
    const auto found = m_used.find(place.required("template"));
    if (found == m_used.end())
        place.fail("missing asset: " + place.text("template"));
    return *found->second;
}

} // namespace eng
