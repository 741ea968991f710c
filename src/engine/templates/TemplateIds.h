#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace eng {

class Object;

/// Where the objects that a template gives an id lie in its tree, and so in every copy.
class TemplateIds {
public:
    /// `inner`: the ids of the template that this object is a copy of, or none.
    void add(std::string_view id, const Object& root, const Object& object,
        std::shared_ptr<const TemplateIds> inner = {});
    void setRoot(std::shared_ptr<const TemplateIds> inner) { m_root = std::move(inner); }

    /// "panel/button" is the button of the template that the panel is a copy of. None for unknown ones.
    Object* find(Object& root, std::string_view id) const;
    /// The ids inside an object that is itself a copy of a template; none for others.
    std::shared_ptr<const TemplateIds> innerOf(std::string_view id) const;

    /// Of a loaded template, by its root; none for other objects.
    static std::shared_ptr<const TemplateIds> of(const Object& templateRoot);

private:
    struct Entry {
        std::vector<int> way; // child by child from the root
        std::shared_ptr<const TemplateIds> inner;
    };
    std::map<std::string, Entry, std::less<>> m_entries;
    std::shared_ptr<const TemplateIds> m_root;
};

/// A template as the asset that others copy.
std::shared_ptr<Object> makeTemplate(std::unique_ptr<Object> root, std::shared_ptr<const TemplateIds> ids);

} // namespace eng
