#pragma once

#include "engine/objects/Component.h"
#include "engine/render/Material.h"

#include <memory>
#include <vector>

namespace eng {

/// What cameras see on the field: models, sprites, effects. Off means not drawn.
class Visual : public Component {
    DESCRIBED(Visual, Component)
    FIELD(Colour, m_colour, storedAs("colour"));
    FIELD(int, m_order, storedAs("order")) = 0;
    FIELD(std::vector<AssetRef<Material>>, m_materials, storedAs("materials"));

public:
    /// Multiplied with its own colours. Below alpha 1 it is translucent.
    Colour colour() const { return m_colour; }
    void setColour(Colour colour) { m_colour = colour; }
    /// Of flat things: higher ones are drawn over lower ones, whatever stands in front.
    int order() const { return m_order; }
    void setOrder(int order) { m_order = order; }
    bool wasVisible() const; // in the last frame

    /// The first one says how it is drawn; without any it is the kind's common one.
    const std::vector<AssetRef<Material>>& materials() const { return m_materials; }
    void setMaterials(std::vector<AssetRef<Material>> materials) { m_materials = std::move(materials); }
    /// A copy of its material that only this one uses, made on the first call. It lives as long as somebody
    /// shows it.
    std::shared_ptr<Material> own();

protected:
    const Material* material() const { return m_materials.empty() ? nullptr : m_materials.front().get(); }
    virtual const char* commonShader() const = 0;

private:
    friend class SolidPainter;
    friend class FlatPainter;
    std::weak_ptr<Material> m_own;
    uint64_t m_lastSeen = 0; // number of a drawn frame
};

} // namespace eng
