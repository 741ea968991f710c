#include "engine/render/PaintPainter.h"

#include "engine/base/RectOverlap.h"
#include "engine/render/Device.h"
#include "engine/render/Material.h"
#include "engine/render/Shader.h"
#include "engine/tasks/Time.h"

#include <epoxy/gl.h>

#include <cmath>
#include <cstddef>

namespace eng {

namespace {

constexpr int StyleTexels = 6; // of a BlockStyle: four colours, then its measures
constexpr Rect Everywhere{-1e9f, -1e9f, 2e9f, 2e9f};

void describeVertices()
{
    const auto field = [](GLuint place, GLint count, GLenum type, size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, count, type, type == GL_UNSIGNED_BYTE, sizeof(PaintVertex),
            reinterpret_cast<const void*>(offset));
    };
    field(0, 3, GL_FLOAT, offsetof(PaintVertex, position));
    field(1, 2, GL_FLOAT, offsetof(PaintVertex, uv));
    field(2, 4, GL_UNSIGNED_BYTE, offsetof(PaintVertex, colour));
    field(4, 4, GL_FLOAT, offsetof(PaintVertex, detail));
    glEnableVertexAttribArray(3);
    glVertexAttribIPointer(3, 1, GL_UNSIGNED_INT, sizeof(PaintVertex),
        reinterpret_cast<const void*>(offsetof(PaintVertex, kind)));
}

void uploadStyles(const std::vector<BlockStyle>& styles, CardObject& texture)
{
    static std::vector<Vec4> texels; // kept, so that changing pictures allocate nothing
    texels.clear();
    const auto addColour = [](Colour c) { texels.emplace_back(c.r, c.g, c.b, c.a); };
    for (const BlockStyle& style : styles) {
        for (const Colour& colour : {style.light, style.base, style.dark, style.ink})
            addColour(colour);
        texels.emplace_back(style.outline, style.edge, style.ring, style.lip);
        texels.emplace_back(style.shadow, static_cast<float>(style.split), style.isOpenBelow ? 1 : 0, 0);
    }
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, texture.name());
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, StyleTexels, static_cast<GLsizei>(styles.size()), 0, GL_RGBA,
        GL_FLOAT, texels.data());
}

void setProperties(Shader& shader, const Material& material, Device& device)
{
    int unit = 2; // behind the picture's own texture and the styles
    for (const Material::Property& property : material.properties()) {
        const char* name = property.id.name().c_str();
        if (const auto* texture = std::get_if<AssetRef<Texture>>(&property.value)) {
            device.bind(texture->get(), unit);
            shader.set(name, unit++);
        } else if (const auto* number = std::get_if<float>(&property.value)) {
            shader.set(name, *number);
        } else {
            shader.set(name, std::get<Vec4>(property.value));
        }
    }
}

void measure(const PaintList& list)
{
    for (const PaintCommand& command : list.commands) {
        Vec2 low(Everywhere.right()), high(Everywhere.x);
        for (uint32_t i = 0; i < command.indexCount; ++i) {
            const Vec2 corner(list.vertices[list.indices[command.firstIndex + i]].position);
            low = glm::min(low, corner);
            high = glm::max(high, corner);
        }
        list.card.bounds.push_back({low.x, low.y, high.x - low.x, high.y - low.y});
    }
}

} // namespace

void PaintPainter::upload(const PaintList& list)
{
    const auto fill = [](GLenum kind, CardObject& buffer, const auto& items) {
        glBindBuffer(kind, buffer.name());
        glBufferData(
            kind, static_cast<GLsizeiptr>(items.size() * sizeof items[0]), items.data(), GL_DYNAMIC_DRAW);
    };
    PaintCard& card = list.card;
    const bool isNew = !card.array.exists();
    glBindVertexArray(card.array.name());
    fill(GL_ARRAY_BUFFER, card.vertices, list.vertices);
    fill(GL_ELEMENT_ARRAY_BUFFER, card.indices, list.indices);
    if (isNew)
        describeVertices();
    if (!list.styles.empty())
        uploadStyles(list.styles, card.styles);
    card.version = list.version;
    card.bounds.clear();
}

Shader& PaintPainter::prepare(const PaintPart& part, const Material* material, const Mat4& matrix)
{
    Shader& shader = m_device.shader(material ? material->shader() : "paint");
    shader.use();
    shader.set("u_matrix", matrix);
    shader.set("u_alpha", part.alpha);
    shader.set("u_texture", 0);
    shader.set("u_styles", 1);
    if (material) {
        const double time = std::fmod(Time::current().seconds(Clock::Real), 10'000.); // or motion jerks
        shader.set("u_time", static_cast<float>(time));
        setProperties(shader, *material, m_device);
    }
    return shader;
}

void PaintPainter::draw(const PaintPart& part, const Mat4& toFrame)
{
    const PaintList& list = *part.list;
    if (list.indices.empty() || part.alpha <= 0)
        return;
    PaintCard& card = list.card;
    if (!card.array.exists() || card.version != list.version)
        upload(list);
    glBindVertexArray(card.array.name());
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glDisable(GL_CULL_FACE);
    if (!list.styles.empty()) {
        glActiveTexture(GL_TEXTURE1);
        glBindTexture(GL_TEXTURE_2D, card.styles.name());
    }

    const Mat4 matrix = toFrame * part.matrix;
    const Rect around = part.clip.value_or(Everywhere);
    if (part.clip && card.bounds.empty())
        measure(list);
    Shader* shader = nullptr;
    const Material* material = nullptr;
    const size_t end = std::min<size_t>(part.endCommand, list.commands.size());
    for (size_t i = part.firstCommand; i < end; ++i) {
        const PaintCommand& command = list.commands[i];
        const Rect clip = command.clip ? overlap(around, *command.clip) : around;
        if (part.clip) { // most of a long list lies outside the view
            const Rect seen = overlap(card.bounds[i], clip);
            if (seen.width <= 0 || seen.height <= 0)
                continue;
        }
        if (!shader || command.material.get() != material) {
            material = command.material.get();
            shader = &prepare(part, material, matrix);
        }
        shader->set("u_clip", Vec4(clip.x, clip.y, clip.right(), clip.top()));
        m_device.bind(command.texture.get(), 0);
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(command.indexCount), GL_UNSIGNED_INT,
            reinterpret_cast<const void*>(command.firstIndex * sizeof(uint32_t)));
    }
}

} // namespace eng
