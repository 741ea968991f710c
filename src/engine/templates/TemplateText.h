#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/data/Xml.h"
#include "engine/objects/Object.h"

#include <map>

namespace eng {

class AssetFile;

/// A template or scene as its file says it, and the templates that it uses, before there are any objects.
class TemplateText {
public:
    /// Runs on any thread; the used templates are loaded with the file.
    explicit TemplateText(AssetFile& file);

    const XmlFile& xml() const { return m_xml; }
    const Object& used(const XmlPlace& place) const; // throws when there is no such template

private:
    void findUsed(const XmlPlace& place, AssetFile& file);

    XmlFile m_xml;
    std::map<std::string, AssetRef<Object>> m_used; // by address
};

} // namespace eng
