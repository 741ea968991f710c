/*
 * Tells whether a visual was seen in the renderer's current frame, and gives it a material of its
 * own on demand.
 */
#include "engine/render/Visual.h"

#include "engine/render/Renderer.h"

namespace eng {

bool Visual::wasVisible() const
{
    const Renderer* renderer = Renderer::currentOrNone();
    return renderer && m_lastSeen != 0 && m_lastSeen == renderer->frame();
}

std::shared_ptr<Material> Visual::own()
{
    const std::shared_ptr<Material> present = m_materials.empty() ? nullptr : m_materials.front().share();
    // Without the first test, no material and an expired m_own would compare equal and null would
    // be returned.
    if (present && present == m_own.lock())
        return present;
    const auto copy
        = present ? std::make_shared<Material>(*present) : std::make_shared<Material>(commonShader());
    m_materials.resize(std::max<size_t>(m_materials.size(), 1));
    m_materials.front() = AssetRef<Material>(copy);
    m_own = copy;
    return copy;
}

} // namespace eng
