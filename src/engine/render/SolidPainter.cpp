/*
 * Draws the bodies that a camera sees, many at once. prepare collects the visuals, sorts them so
 * that like ones lie side by side, packs their colours and joint matrices into one float texture
 * and draws the sun's depth picture; draw then sends the batches as instances that find their
 * values in that texture. prepare has to run before draw and paintSpots for the same camera, since
 * they share its list of items. With a shadow size of 0 the sun's picture is left out, and
 * creatures get plain spots instead.
 */
#include "engine/render/SolidPainter.h"

#include "engine/objects/Scene.h"
#include "engine/render/Camera.h"
#include "engine/render/Device.h"
#include "engine/render/MainLight.h"
#include "engine/render/PaintList.h"
#include "engine/render/Palette.h"
#include "engine/render/Shader.h"
#include "engine/render/SolidVisual.h"

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>

namespace eng {

namespace {

constexpr int TexelsInRow = 1024; // as the shader reads them
constexpr float OutlineWidth = 0.06f; // in world units
// The ink pass turns this into depth with the length of the matrix's third row: if the view is 100
// units deep, a unit is 0.02, and the ink moves back by 0.0022.
constexpr float InkDepth = 0.11f; // how far it stands behind its place, in world units
constexpr float CasterReach = 30; // how far towards the sun things still throw shadows into the view
constexpr float ShadowSoftness = 0.05f; // of their edges, in world units

const std::string ModelShader = "model";
const PropertyId HitColour("_HitColor"), DissolveAmount("_DissolveAmount"), EmissionColour("_EmissionColor"),
    ChannelFactor("_ChannelFactor"), FresnelPower("_FPOW");

Vec4 toVector(Colour c)
{
    return {c.r, c.g, c.b, c.a};
}

// The length of the first column, taken for the scale as a whole; for a transposed matrix it
// measures the first row.
float scaleOf(const Mat4& matrix)
{
    return glm::length(Vec3(matrix[0]));
}

struct Sight {
    bool isSeen = false;
    bool matters = false; // also when only its shadow may be seen
};

Sight lookAt(const SolidVisual& visual, const Camera& camera)
{
    const Mat4& world = visual.object().worldMatrix();
    const Box bounds = visual.bounds();
    const Vec3 extents = bounds.extents
        * glm::vec3(scaleOf(world), glm::length(Vec3(world[1])), glm::length(Vec3(world[2])));
    const float radius = glm::length(extents) * 1.3f; // arms and weapons swing out
    const Vec3 place = camera.worldToViewport(Vec3(world * Vec4(bounds.centre, 1)));
    // How far the middle lies outside the view, in world units and negative inside. At a size of 5
    // the view is 10 high, so a place of 1.1 is (0.6 - 0.5) * 2 * 5 = 1 beyond the edge.
    const float beyondX = (std::abs(place.x - 0.5f) - 0.5f) * 2 * camera.size() * camera.aspect();
    const float beyondY = (std::abs(place.y - 0.5f) - 0.5f) * 2 * camera.size();
    const float beyond = std::max(beyondX, beyondY);
    // A body of radius 1.5 is seen up to 1.5 units beyond the edge and matters up to 6.
    return {beyond < radius, beyond < radius * 4};
}

/// They walk; scenery stands.
bool isCreature(const SolidVisual& visual)
{
    return visual.joints().size() > 1;
}

void setSolidState()
{
    glDisable(GL_BLEND);
    glEnable(GL_DEPTH_TEST);
    // Equal depths pass, so a translucent body can be drawn onto the depths that it laid down
    // itself.
    glDepthFunc(GL_LEQUAL);
    glDepthMask(GL_TRUE);
    glEnable(GL_CULL_FACE);
    glFrontFace(GL_CW);
}

} // namespace

SolidPainter::SolidPainter(Device& device)
    : m_device(device)
{
}

void SolidPainter::setShadowSize(int pixels)
{
    // Adds to the flag instead of setting it: a second call with the same size must not hide the
    // change before drawShadows has seen it.
    m_shadowsAreOld |= pixels != m_shadowSize;
    m_shadowSize = pixels;
}

void SolidPainter::collect(const Camera& camera, uint64_t frame)
{
    m_items.clear();
    for (SolidVisual* visual : SolidVisual::running()) {
        const Mesh* mesh = visual->mesh();
        if (!mesh || mesh->isEmpty() || !camera.layers().contains(visual->object().layer()))
            continue;
        const float alpha = visual->colour().a;
        const Sight sight = lookAt(*visual, camera);
        if (!sight.matters || alpha <= 0)
            continue;
        if (sight.isSeen)
            visual->m_lastSeen = frame;
        const Material* material = visual->material();
        // These share one shader, and with it batches; addTexels marks the unlit ones.
        const bool isCommon = !material || material->shader() == "unlit" || material->shader() == "wall";
        const bool isOutlined = visual->isOutlined() && (m_outlined == Outlined::All || isCreature(*visual));
        m_items.push_back(
            {mesh, isCommon ? &ModelShader : &material->shader(), alpha < 1, isOutlined, visual});
    }
    // fillBatches compares neighbours alone, so equal keys have to lie together.
    std::sort(m_items.begin(), m_items.end(), [](const Item& a, const Item& b) { return a.key() < b.key(); });
}

void SolidPainter::fillBatches()
{
    m_batches.clear();
    m_texels.clear();
    for (const Item& item : m_items) {
        if (m_batches.empty() || m_batches.back().look.key() != item.key()) {
            // Has to match what addTexels writes, five for the look and three a joint: 65 with 20
            // joints. The number comes from the batch's first visual and holds for the others,
            // which follow without gaps.
            const int texels = 5 + 3 * static_cast<int>(item.visual->joints().size());
            m_batches.push_back({item, static_cast<int>(m_texels.size()), texels, 0});
        }
        ++m_batches.back().count;
        addTexels(*item.visual);
    }
}

void SolidPainter::addTexels(const SolidVisual& visual)
{
    const Mat4& world = visual.object().worldMatrix();
    const Material* material = visual.material();
    m_texels.push_back(toVector(visual.colour()));
    m_texels.push_back(material ? material->vector(HitColour) : Vec4(0));
    m_texels.push_back(material ? material->vector(EmissionColour) : Vec4(0));
    // In the mesh's own units: at scale 2 an outline of 1 becomes 0.03, which the scale brings
    // back to 0.06. The 0.001 keeps a body scaled to nothing from dividing by zero.
    m_texels.emplace_back(visual.outline() * OutlineWidth / std::max(scaleOf(world), 0.001f),
        material ? material->number(DissolveAmount) : 0, material && material->shader() == "unlit" ? 1 : 0,
        0);
    m_texels.push_back(
        material ? Vec4(Vec3(material->vector(ChannelFactor)), material->number(FresnelPower)) : Vec4(0));
    for (const Mat4& joint : visual.joints()) {
        const Mat4 place = world * joint;
        // The fourth row of such a matrix is 0, 0, 0, 1 and is left out. GLM takes the column
        // first.
        for (int row = 0; row < 3; ++row)
            m_texels.emplace_back(place[0][row], place[1][row], place[2][row], place[3][row]);
    }
}

void SolidPainter::uploadTexels()
{
    glActiveTexture(GL_TEXTURE0);
    const bool isNew = !m_texture.exists();
    glBindTexture(GL_TEXTURE_2D, m_texture.name());
    if (isNew) {
        // The texels are plain numbers, which must not be blended with their neighbours.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
        m_textureRows = 0;
    }
    // Rounded up to whole rows, as OpenGL reads them in full: 1500 texels take 2 rows and are
    // padded to 2048.
    const int rows = static_cast<int>((m_texels.size() + TexelsInRow - 1) / TexelsInRow);
    m_texels.resize(static_cast<size_t>(rows) * TexelsInRow);
    // The texture grows but doesn't shrink; a shorter list overwrites its first rows.
    if (rows > m_textureRows) {
        m_textureRows = rows;
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA32F, TexelsInRow, rows, 0, GL_RGBA, GL_FLOAT, m_texels.data());
    } else {
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, TexelsInRow, rows, GL_RGBA, GL_FLOAT, m_texels.data());
    }
}

void SolidPainter::prepare(const Camera& camera, uint64_t frame)
{
    collect(camera, frame);
    if (m_items.empty())
        return;
    // Batches and texels have to be ready before the shadows, whose pass draws from them too.
    fillBatches();
    uploadTexels();
    if (const MainLight* light = MainLight::running()) {
        if (m_shadowSize == 0)
            return;
        fitShadows(camera, *light);
        drawShadows(light->hasShadows());
    }
}

void SolidPainter::draw(const Camera& camera)
{
    if (m_items.empty())
        return;
    setSolidState();
    const Mat4 toFrame = camera.matrix();
    draw(Pass::Body, false, toFrame);
    draw(Pass::Ink, false, toFrame);
    if (m_items.back().isTranslucent) { // they sort last; the depth pass lets only their nearest facets show
        glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
        draw(Pass::Depth, true, toFrame);
        draw(Pass::Ink, true, toFrame);
        glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
        glEnable(GL_BLEND);
        // Expects colours that the shader has already multiplied by their alpha.
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        draw(Pass::Body, true, toFrame);
        draw(Pass::Ink, true, toFrame);
    }
    glDisable(GL_CULL_FACE);
}

void SolidPainter::paintSpots(PaintList& list) const
{
    constexpr size_t Corners = 8;
    constexpr float Above = 0.05f; // the ground, in world units
    const uint32_t colour = packColour(paletteColour("ink").withAlpha(0.35f));
    list.clear();
    const MainLight* light = MainLight::running();
    // The list is already empty here, so no spots are left over from an earlier camera.
    if (m_shadowSize > 0 || !light || !light->hasShadows())
        return;
    std::array<uint32_t, (Corners - 2) * 3> triangles;
    // A fan around corner 0: 0 1 2, then 0 2 3, up to 0 6 7.
    for (uint32_t i = 0; i < Corners - 2; ++i)
        std::ranges::copy(std::array{0u, i + 1, i + 2}, triangles.begin() + i * 3);
    for (const Item& item : m_items) {
        if (item.isTranslucent || !isCreature(*item.visual))
            continue;
        const Box bounds = item.visual->bounds();
        const Mat4& world = item.visual->object().worldMatrix();
        const Vec3 centre(world[3].x, world[3].y + Above, world[3].z);
        const float radius = std::min(bounds.extents.x, bounds.extents.z) * scaleOf(world) * 0.85f;
        std::array<PaintVertex, Corners> corners;
        for (size_t i = 0; i < Corners; ++i) {
            const float angle = 2 * Pi * static_cast<float>(i) / Corners;
            corners[i].position = centre + radius * Vec3(std::cos(angle), 0, std::sin(angle));
            corners[i].colour = colour;
        }
        list.add(corners, triangles, {}, {}, {});
    }
}

void SolidPainter::draw(Pass pass, bool translucent, const Mat4& toFrame)
{
    // Ink shows the far side of a widened hull, so it peeks out around the body's rim. In the
    // shadow pass far sides keep lit surfaces from shading themselves.
    const bool hasBackFaces = pass == Pass::Ink || pass == Pass::Shadow;
    const char* body = m_shadowSize > 0 ? "" : "SHADOWLESS";
    const char* variant = pass == Pass::Ink ? "INK" : pass == Pass::Body ? body : "SHADOW";
    glCullFace(hasBackFaces ? GL_FRONT : GL_BACK);
    // Ink that only just comes through the body around it would leave dotted lines.
    const Mat4 nudge = glm::translate(Mat4(1),
        Vec3(0, 0, pass == Pass::Ink ? InkDepth * glm::length(Vec3(glm::transpose(toFrame)[2])) : 0));
    const std::string* present = nullptr;
    Shader* shader = nullptr;
    for (const Batch& batch : m_batches) {
        const Item& look = batch.look;
        if (look.isTranslucent != translucent || (pass == Pass::Ink && !look.isOutlined))
            continue;
        // Names are compared by their text, since the pointers may lead into different materials.
        // What holds for the whole pass is set once for a run of batches with the same shader.
        if (!shader || *look.shader != *present) {
            present = look.shader;
            shader = &m_device.shader(*present, variant);
            shader->use();
            shader->set("u_matrix", nudge * toFrame);
            shader->set("u_items", 0);
            setLight(*shader);
        }
        shader->set("u_firstTexel", batch.firstTexel);
        shader->set("u_texelsEach", batch.texelsEach);
        const int indices = look.mesh->bind(pass == Pass::Body ? Mesh::Form::Facets : Mesh::Form::Hull);
        glDrawElementsInstanced(GL_TRIANGLES, indices, GL_UNSIGNED_INT, nullptr, batch.count);
    }
}

void SolidPainter::setLight(Shader& shader) const
{
    const Scene& scene = Scenes::current().active();
    const auto rgb = [](Colour c) { return Vec3(c.r, c.g, c.b); };
    const MainLight* light = MainLight::running();
    shader.set("u_above", rgb(light ? light->ambientOr(scene.ambient) : scene.ambient));
    shader.set("u_below", rgb(light ? light->shadowColourOr(scene.shadow) : scene.shadow));
    shader.set("u_ink", rgb(paletteColour("ink")));
    // Without a light the sun is black and the fog's colour has no alpha.
    shader.set("u_sun", light ? rgb(light->colour()) : Vec3(0));
    shader.set("u_toSun", light ? -light->object().forward() : Vec3(0, 1, 0));
    shader.set("u_fog", light ? toVector(light->fogColour()) : Vec4(0));
    shader.set("u_fogRange", light ? Vec2(light->fogStart(), light->fogEnd()) : Vec2(0, 1));
    shader.set("u_toShadows", m_toShadows);
    // The texture unit on which drawShadows leaves its picture; the texels are on unit 0.
    shader.set("u_shadows", 1);
    // Turns world units into shares of the shadow picture. A row's length is clip units for a
    // world unit, halved because clip space is 2 wide: a box 40 wide gives 0.05 * 0.5 * 2 / 40 =
    // 0.00125.
    shader.set("u_softness",
        ShadowSoftness * 0.5f
            * Vec2(scaleOf(glm::transpose(m_toShadows)), glm::length(Vec3(glm::transpose(m_toShadows)[1]))));
}

void SolidPainter::fitShadows(const Camera& camera, const MainLight& light)
{
    // What the camera sees between the ground and the highest place, as the sun sees it, its z upright.
    const Mat4 turn = glm::mat4_cast(glm::conjugate(look(light.object().forward(), Vec3(0, 0, 1))));
    constexpr float Most = std::numeric_limits<float>::max();
    Vec3 low(Most), high(-Most);
    for (const Vec2 corner : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)}) {
        const Vec3 near = camera.viewportToWorld(Vec3(corner, camera.nearest()));
        const Vec3 far = camera.viewportToWorld(Vec3(corner, camera.farthest()));
        for (const float height : {0.f, light.highest()}) {
            // How far along the corner's ray the height is reached: from 20 down to -20 the ground
            // is at 0.5. A level ray would divide by zero, so it takes the near point.
            const float share
                = near.y == far.y ? 0 : std::clamp((height - near.y) / (far.y - near.y), 0.f, 1.f);
            const Vec3 seen(turn * Vec4(eng::mix(near, far, share), 1));
            low = glm::min(low, seen);
            high = glm::max(high, seen);
        }
    }
    // Whole pixels at a time: edges would flicker while the camera shakes.
    const Vec2 size(high - low), pixel = size / Vec2(shadowPixels());
    // This moves the lower edge down by up to a pixel, so the upper one gets a pixel more to cover
    // everything still. With pixels of 0.01 and a size of 10.24, 3.127 becomes 3.12 and the upper
    // edge 13.37, past the 13.367 it needs.
    low = Vec3(glm::floor(Vec2(low) / pixel) * pixel, low.z);
    high = Vec3(Vec2(low) + size + pixel, high.z);
    m_toShadows = glm::orthoLH_NO(low.x, high.x, low.y, high.y, low.z - CasterReach, high.z + 1) * turn;
}

Int2 SolidPainter::shadowPixels() const
{
    // A size of 2048 gives 1024 by 2048 pixels; the 1 keeps both sides above zero, as fitShadows
    // divides by them.
    return {std::max(1, m_shadowSize / 2), std::max(1, m_shadowSize)}; // fields are long
}

void SolidPainter::drawShadows(bool hasCasters)
{
    const Int2 size = shadowPixels();
    const bool isNew = !m_shadows.exists();
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, m_shadows.name());
    glBindFramebuffer(GL_FRAMEBUFFER, m_shadowFrame.name());
    if (isNew || m_shadowsAreOld) {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_DEPTH_COMPONENT16, size.x, size.y, 0, GL_DEPTH_COMPONENT,
            GL_UNSIGNED_SHORT, nullptr);
        // A sampler2DShadow needs this: it gets the result of the comparison instead of the depth,
        // and linear filtering blends those results into softer edges.
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
        for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
            glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
        for (const GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
            glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, m_shadows.name(), 0);
        m_shadowsAreOld = false;
    }
    setSolidState();
    glViewport(0, 0, size.x, size.y);
    // The clearing below would otherwise stop at a scissor rectangle; setSolidState has already
    // turned depth writing on, which it needs as well.
    glDisable(GL_SCISSOR_TEST);
    glClear(GL_DEPTH_BUFFER_BIT);
    // Without casters the picture stays cleared to the farthest depth, so shaders that read it
    // find no shadow. Translucent bodies throw none either.
    if (hasCasters)
        draw(Pass::Shadow, false, m_toShadows);
}

} // namespace eng
