#pragma once

#include "engine/base/Values.h"
#include "engine/render/CardObject.h"

#include <string>
#include <tuple>
#include <vector>

namespace eng {

class Camera;
class Device;
class MainLight;
class Material;
class Mesh;
struct PaintList;
class Shader;
class SolidVisual;

/// Draws all bodies in the sun: those of one mesh in one go, first their shadows, then their ink, then
/// themselves.
class SolidPainter {
public:
    explicit SolidPainter(Device& device);

    /// Finds what the camera sees and draws the sun's picture of it. The device draws elsewhere after this.
    void prepare(const Camera& camera, uint64_t frame);
    void draw(const Camera& camera);
    /// For who can't afford shadows: a dark spot below each creature, in the world.
    void paintSpots(PaintList& list) const;
    /// The longer side of the sun's picture of the field, in pixels; 0: no shadows.
    void setShadowSize(int pixels);
    enum class Outlined { All, Creatures };
    void setOutlined(Outlined outlined) { m_outlined = outlined; }

private:
    struct Item {
        const Mesh* mesh;
        const std::string* shader;
        bool isTranslucent, isOutlined;
        SolidVisual* visual;
        auto key() const // by the name: each material keeps its own copy of it
        {
            return std::tuple(isTranslucent, std::string_view(*shader), mesh, isOutlined);
        }
    };
    /// Items that differ only in their own values.
    struct Batch {
        Item look;
        int firstTexel = 0, texelsEach = 0, count = 0;
    };
    enum class Pass { Shadow, Ink, Depth, Body };

    void collect(const Camera& camera, uint64_t frame);
    void fillBatches();
    void addTexels(const SolidVisual& visual);
    void uploadTexels();
    void fitShadows(const Camera& camera, const MainLight& light);
    Int2 shadowPixels() const;
    void drawShadows(bool hasCasters);
    void draw(Pass pass, bool translucent, const Mat4& toFrame);
    void setLight(Shader& shader) const;

    Device& m_device;
    Outlined m_outlined = Outlined::All;
    std::vector<Item> m_items;
    std::vector<Batch> m_batches;
    std::vector<Vec4> m_texels; // what the shader reads of each item: its colours, then its joints
    CardObject m_texture{CardObject::Kind::Texture};
    int m_textureRows = 0;

    CardObject m_shadowFrame{CardObject::Kind::Frame}, m_shadows{CardObject::Kind::Texture};
    int m_shadowSize = 4096;
    bool m_shadowsAreOld = true;
    Mat4 m_toShadows{1}; // from the world to the sun's picture
};

} // namespace eng
