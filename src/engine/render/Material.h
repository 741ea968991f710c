#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/render/Texture.h"

#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace eng {

class AssetFile;

/// The name of a material's value, such as "_HitColor". Make it once and keep it: comparing two is cheap.
class PropertyId {
public:
    explicit PropertyId(std::string_view name);
    const std::string& name() const { return *m_name; } // lives for ever
    bool operator==(const PropertyId&) const = default;

private:
    const std::string* m_name;
};

/// How something is drawn: a shader and its values. All who show a material see its changes; `Visual::own`
/// makes a copy for one of them. Values that a material lacks read as 0.
///
/// Shaders: "model" knows _HitColor (alpha: strength), _DissolveAmount (0 to 1) and _EmissionColor; "unlit"
/// is the same without light; "paint" draws sprites, interface, text, particles and lines; "shine" draws
/// sprites over which a light runs. Other names are files of data/shaders.
class Material {
public:
    explicit Material(std::string_view shader = "model")
        : m_shader(shader)
    {
    }

    const std::string& shader() const { return m_shader; }
    void setShader(std::string_view shader) { m_shader = shader; }

    bool has(PropertyId id) const { return find(id) != nullptr; }
    float number(PropertyId id) const;
    Vec4 vector(PropertyId id) const;
    Colour colour(PropertyId id) const;
    const Texture* texture(PropertyId id) const;
    void setNumber(PropertyId id, float value) { edit(id) = value; }
    void setVector(PropertyId id, Vec4 value) { edit(id) = value; }
    void setColour(PropertyId id, Colour value) { edit(id) = Vec4(value.r, value.g, value.b, value.a); }
    void setTexture(PropertyId id, AssetRef<Texture> value) { edit(id) = std::move(value); }

    /// Equal for equal content, also in the next run of the game.
    uint64_t checksum() const;

    /// For the reader of the material's file.
    void needTextures(AssetFile& file);

    using Value = std::variant<float, Vec4, AssetRef<Texture>>;
    struct Property {
        PropertyId id;
        Value value;
    };
    const std::vector<Property>& properties() const { return m_properties; } // by name

private:
    const Value* find(PropertyId id) const;
    Value& edit(PropertyId id);

    std::string m_shader;
    std::vector<Property> m_properties;
};

} // namespace eng
