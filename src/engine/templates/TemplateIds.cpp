/*
 * Finds objects by id in any copy of a template, without storing ids in the objects. `add` records
 * the way to an object as child positions, and `find` walks the same positions from the root of a
 * copy, so copies must keep the template's order of children. Ids of nested templates are chained
 * through `inner`, and a table by root address, kept by `makeTemplate`, leads from a loaded
 * template to its ids.
 */
#include "engine/templates/TemplateIds.h"

#include "engine/objects/Object.h"

#include <algorithm>
#include <unordered_map>

namespace eng {

namespace {

std::unordered_map<const Object*, std::shared_ptr<const TemplateIds>>& loadedTemplates()
{
    static std::unordered_map<const Object*, std::shared_ptr<const TemplateIds>> templates;
    return templates;
}

} // namespace

void TemplateIds::add(
    std::string_view id, const Object& root, const Object& object, std::shared_ptr<const TemplateIds> inner)
{
    Entry entry{{}, std::move(inner)};
    // The object must be the root or lie below it, or the climb never meets the root. Child 1 of
    // the root's child 2 gets {2, 1}; the root gets an empty way.
    for (const Object* step = &object; step != &root; step = step->parent())
        entry.way.insert(entry.way.begin(), step->index());
    m_entries.insert_or_assign(std::string(id), std::move(entry));
}

Object* TemplateIds::find(Object& root, std::string_view id) const
{
    const size_t end = std::min(id.find('/'), id.size());
    const auto found = m_entries.find(id.substr(0, end));
    if (found == m_entries.end())
        return m_root ? m_root->find(root, id) : nullptr;
    Object* object = &root;
    for (const int step : found->second.way) {
        // A copy may have fewer children by now.
        if (step >= object->childCount())
            return nullptr;
        object = object->child(step);
    }
    if (end == id.size())
        return object;
    // For "panel/button" the way led to the panel, and its own ids now look for "button" from
    // there.
    return found->second.inner ? found->second.inner->find(*object, id.substr(end + 1)) : nullptr;
}

std::shared_ptr<const TemplateIds> TemplateIds::innerOf(std::string_view id) const
{
    const size_t end = std::min(id.find('/'), id.size());
    const auto found = m_entries.find(id.substr(0, end));
    if (found == m_entries.end())
        return m_root ? m_root->innerOf(id) : nullptr;
    const auto& inner = found->second.inner;
    return end == id.size() || !inner ? inner : inner->innerOf(id.substr(end + 1));
}

std::shared_ptr<const TemplateIds> TemplateIds::of(const Object& templateRoot)
{
    const auto found = loadedTemplates().find(&templateRoot);
    return found == loadedTemplates().end() ? nullptr : found->second;
}

std::shared_ptr<Object> makeTemplate(std::unique_ptr<Object> root, std::shared_ptr<const TemplateIds> ids)
{
    loadedTemplates()[root.get()] = std::move(ids);
    return {root.release(), [](Object* object) {
                // The entry goes before the object, so its address can't lead to old ids when it
                // is used again.
                loadedTemplates().erase(object);
                delete object;
            }};
}

} // namespace eng
