/*
 * Reads materials from XML and keeps their properties in a vector sorted by name. Names are kept
 * once for the whole program, and a PropertyId points to its shared string. The getters answer
 * zero or null for a property that is missing or of another type. The checksum walks the sorted
 * properties, so the order in which they were set makes no difference to it.
 */
#include "engine/render/Material.h"

#include "engine/assets/AssetLoader.h"
#include "engine/data/Xml.h"

#include <algorithm>
#include <cstring>
#include <mutex>
#include <set>

namespace eng {

namespace {

// Answers the one string kept for this name. A std::set never moves its elements and nothing is
// taken out here, so the pointer stays valid while other names are added.
const std::string* keepName(std::string_view name)
{
    static std::mutex access; // materials are read on threads
    static std::set<std::string, std::less<>> names;
    const std::lock_guard lock(access);
    const auto known = names.find(name);
    return known != names.end() ? &*known : &*names.emplace(name).first;
}

/// FNV-1a: the same in every run and on every machine.
class Checksum {
public:
    void add(const void* data, size_t size)
    {
        // The product is meant to wrap at 64 bits. The exclusive or must come before the
        // multiplication, or the sums would differ from FNV-1a.
        for (size_t i = 0; i < size; ++i)
            m_sum = (m_sum ^ static_cast<const unsigned char*>(data)[i]) * 0x100000001B3;
    }
    // The closing zero is counted too, so that "ab", "c" and "a", "bc" give different sums.
    void add(const std::string& text) { add(text.c_str(), text.size() + 1); }
    uint64_t sum() const { return m_sum; }

private:
    uint64_t m_sum = 0xCBF29CE484222325;
};

/// <Material shader="model"> <colour name="_EmissionColor" value="#FFC53A"/> <number .../> <vector .../>
/// <texture .../> </Material>
void readValue(Material& material, const XmlPlace& place)
{
    place.allow({"name", "value"}, {});
    const PropertyId id(place.required("name"));
    // Must be handled first, as a texture's value is a reference and not the vector that the other
    // kinds are read as.
    if (place.name() == "texture")
        return material.setTexture(id, AssetRef<Texture>(place.required("value")));
    const Vec4 value = place.value("value");
    if (place.name() == "number")
        material.setNumber(id, value.x);
    else if (place.name() == "colour")
        material.setColour(id, {value.x, value.y, value.z, value.w});
    else
        material.setVector(id, value);
}

const AssetLoader<Material> Loader({{"materials/", ".xml"}}, [](AssetFile& file) {
    const XmlFile xml(file.path(), file.text());
    const XmlPlace root = xml.root("Material");
    root.allow({"shader"}, {"number", "colour", "vector", "texture"});
    auto material = std::make_shared<Material>(root.has("shader") ? root.text("shader") : "model");
    for (const XmlPlace& place : root.children())
        readValue(*material, place);
    // Comes after all values are read, since it goes through the textures set by then.
    material->needTextures(file);
    return material;
});

} // namespace

PropertyId::PropertyId(std::string_view name)
    : m_name(keepName(name))
{
}

const Material::Value* Material::find(PropertyId id) const
{
    for (const Property& property : m_properties)
        if (property.id == id)
            return &property.value;
    return nullptr;
}

// Finds the property or inserts it as the number 0 where its name belongs: with a and c there, b
// goes before c. Sorting goes by the text, not by the pointer, which would differ between runs and
// change the checksum. The reference holds only until the next insertion, which may move the
// elements.
Material::Value& Material::edit(PropertyId id)
{
    const auto behind = std::find_if(m_properties.begin(), m_properties.end(),
        [&](const Property& property) { return property.id.name() >= id.name(); });
    if (behind != m_properties.end() && behind->id == id)
        return behind->value;
    return m_properties.insert(behind, {id, 0.f})->value;
}

float Material::number(PropertyId id) const
{
    const Value* value = find(id);
    // Null also for a value of another type, so a colour read as a number gives 0.
    const float* number = value ? std::get_if<float>(value) : nullptr;
    return number ? *number : 0;
}

Vec4 Material::vector(PropertyId id) const
{
    const Value* value = find(id);
    const Vec4* vector = value ? std::get_if<Vec4>(value) : nullptr;
    return vector ? *vector : Vec4(0);
}

Colour Material::colour(PropertyId id) const
{
    const Vec4 v = vector(id);
    return {v.x, v.y, v.z, v.w};
}

const Texture* Material::texture(PropertyId id) const
{
    const Value* value = find(id);
    const auto* texture = value ? std::get_if<AssetRef<Texture>>(value) : nullptr;
    return texture ? texture->get() : nullptr;
}

void Material::needTextures(AssetFile& file)
{
    for (Property& property : m_properties)
        if (auto* texture = std::get_if<AssetRef<Texture>>(&property.value))
            file.need(*texture);
}

uint64_t Material::checksum() const
{
    Checksum checksum;
    checksum.add(m_shader);
    for (const Property& property : m_properties) {
        checksum.add(property.id.name());
        // A texture counts by the text of its reference, not by its pixels; numbers and vectors
        // count by their bytes, so 0 and -0 differ.
        if (const auto* texture = std::get_if<AssetRef<Texture>>(&property.value))
            checksum.add(texture->text());
        else if (const auto* number = std::get_if<float>(&property.value))
            checksum.add(number, sizeof *number);
        else
            checksum.add(&std::get<Vec4>(property.value), sizeof(Vec4));
    }
    return checksum.sum();
}

} // namespace eng
