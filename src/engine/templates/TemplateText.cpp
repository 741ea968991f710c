#include "engine/templates/TemplateText.h"

#include "engine/assets/AssetLoader.h"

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
        const std::string address = place.required("template");
        m_used.try_emplace(address, address);
    }
    for (const XmlPlace& child : place.children())
        findUsed(child, file);
}

} // namespace eng
