/*
 * Rebuilds a canvas' picture, its hit areas and its insets in one walk down the object tree.
 * Place, opacity, clip and pointer state are handed down by value, so each element changes them
 * for what lies below it and not for its siblings. An element's own components are recorded before
 * its children, which gives all three lists the order of the walk. Nested canvases are noted as
 * insets and not entered.
 */
#include "engine/ui/Recorder.h"

#include "engine/base/Log.h"
#include "engine/base/RectOverlap.h"
#include "engine/render/FlatVisual.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Group.h"

namespace eng {

namespace {

Mat4 placeOf(Object& object, const Mat4& parent)
{
    const Vec3 position = object.localPosition(), scale = object.localScale();
    const Quat turn = object.localRotation();
    // Without turn and scale only the last column differs from the parent's, which saves a full
    // product. Under a parent at x = 10 with scale 2, a child at x = 5 comes to 20.
    if (turn == Quat(1, 0, 0, 0) && scale == Vec3(1)) {
        Mat4 place = parent;
        place[3] = parent * Vec4(position, 1);
        return place;
    }
    const glm::mat3 turned = glm::mat3_cast(turn);
    return parent
        * Mat4(Vec4(turned[0] * scale.x, 0), Vec4(turned[1] * scale.y, 0), Vec4(turned[2] * scale.z, 0),
            Vec4(position, 1));
}

/// Tells each corner where in its graphic it lies, for shaders that draw across all of it.
void tellPlaces(std::span<PaintVertex> corners)
{
    Vec2 low(INFINITY), high(-INFINITY);
    for (const PaintVertex& corner : corners) {
        low = glm::min(low, Vec2(corner.position));
        high = glm::max(high, Vec2(corner.position));
    }
    // A side of almost no length counts as 1, so a flat graphic gets places near 0 and no division
    // by 0. Among corners from x = 10 to 50, one at 30 gets 0.5.
    const Vec2 size = high - low, whole(size.x < 0.001f ? 1 : size.x, size.y < 0.001f ? 1 : size.y);
    for (PaintVertex& corner : corners)
        if (corner.kind != PaintKind::Block) { // its uv tells that already
            const Vec2 place = (Vec2(corner.position) - low) / whole;
            corner.detail.z = place.x;
            corner.detail.w = place.y;
        }
}

bool isTurned(const Mat4& matrix)
{
    // True as soon as the x or y axis leaves its own direction, quarter turns included; boundsOf()
    // may then cover more than the graphic.
    return matrix[0].y != 0 || matrix[1].x != 0 || matrix[0].z != 0 || matrix[1].z != 0;
}

} // namespace

Rect boundsOf(const Rect& area, const Mat4& matrix)
{
    const Vec4 centre = matrix * Vec4(area.centre(), 0, 1);
    const Vec4 across = matrix[0] * (area.width / 2), up = matrix[1] * (area.height / 2);
    // The absolute values make this right for mirrored and turned areas: 100 x 20 turned by 90
    // degrees has half sides of 10 and 50, so it becomes 20 x 100.
    const Vec2 half(std::abs(across.x) + std::abs(up.x), std::abs(across.y) + std::abs(up.y));
    return {centre.x - half.x, centre.y - half.y, 2 * half.x, 2 * half.y};
}

void Recorder::run()
{
    m_canvas.m_picture.clear();
    m_canvas.m_hits.clear();
    m_canvas.m_insets.clear();
    Above above;
    // Starts below the canvas' own object: visit() would see its canvas and note it as an inset of
    // itself.
    visitBelow(m_canvas.object(), above);
}

void Recorder::visit(Object& object, const Above& above)
{
    if (!object.isActive() || object.isDying())
        return;
    const Rectangle* rectangle = Rectangle::of(object);
    if (rectangle && rectangle->ownCanvas())
        return note(rectangle->ownCanvas(), nullptr, above);
    Above here = above;
    here.brush.place = placeOf(object, above.brush.place);
    // Sinking adds up from level to level but stays out of `place`, from which clips and hit areas
    // are computed. The 0 for w turns and scales the offset without moving it.
    if (rectangle)
        here.sunk += Vec3(here.brush.place * Vec4(rectangle->sunk(), 0, 0));
    else
        static_cast<void>(
            object.worldMatrix()); // only what was read tells the rectangles below when it moves
    if (const Group* group = object.get<Group>(); group && group->isRunning()) {
        here.brush.alpha *= group->alpha();
        // Once refused, pointers stay refused for all below; no inner group can allow them again.
        here.takesPointers &= group->takesPointers();
    }
    visitBelow(object, here);
}

void Recorder::visitBelow(Object& object, Above& here)
{
    const Rectangle* rectangle = Rectangle::of(object);
    const Rect area = rectangle ? rectangle->area() : Rect();
    for (Component* component : object.components()) {
        if (!component->isRunning())
            continue;
        if (auto* graphic = as<Graphic>(component)) {
            show(*graphic, area, here);
            // Independent of show(): a graphic with an alpha of 0 draws nothing but still takes
            // pointers.
            if (graphic->takesPointers() && here.takesPointers)
                noteHit(*graphic, area, here);
        } else if (auto* visual = as<FlatVisual>(component)) {
            note(nullptr, visual, here);
        }
    }
    // Comes after the object's own components, so the clip cuts the children and not the graphics
    // beside it. Nested clips can only get smaller.
    if (const ClipArea* clip = object.get<ClipArea>(); clip && clip->isRunning()) {
        const Rect cut = boundsOf(clip->area(), here.brush.place);
        here.brush.clip = here.brush.clip ? overlap(*here.brush.clip, cut) : cut;
    }
    for (Object* child : object.children())
        visit(*child, here);
}

void Recorder::show(const Graphic& graphic, const Rect& area, const Above& here)
{
    if (here.brush.alpha <= 0 || graphic.shownColour().a <= 0)
        return;
    if (here.brush.clip) {
        const Rect seen = overlap(*here.brush.clip, boundsOf(area, here.brush.place));
        if (seen.width == 0 && seen.height == 0)
            return;
    }
    // A copy, so that neither the material nor the shift reaches the children.
    TextBrush brush = here.brush;
    brush.material = graphic.material().share();
    // The offset is in canvas units already, so it is added to the last column and not multiplied
    // in.
    brush.place[3] += Vec4(here.sunk, 0);
    Painter painter(m_canvas.m_picture, area, brush);
    std::vector<PaintVertex>& corners = m_canvas.m_picture.vertices;
    // An index, not a pointer, since painting may make the vector move its contents.
    const size_t first = corners.size();
    guard(&graphic, [&] { graphic.paint(painter); });
    if (brush.material)
        tellPlaces(std::span(corners).subspan(first));
}

void Recorder::noteHit(Graphic& graphic, const Rect& area, const Above& here)
{
    const Vec4 more = graphic.pointerPadding();
    // The padding is left, bottom, right, top. With 8 on the left and right, an area from -50 of
    // width 100 becomes one from -58 of width 116.
    const Rect touched{
        area.x - more.x, area.y - more.y, area.width + more.x + more.z, area.height + more.y + more.w};
    Rect bounds = boundsOf(touched, here.brush.place);
    if (here.brush.clip)
        bounds = overlap(*here.brush.clip, bounds);
    if (bounds.width > 0 && bounds.height > 0)
        m_canvas.m_hits.push_back({&graphic, bounds, isTurned(here.brush.place)});
}

void Recorder::note(Canvas* canvas, FlatVisual* visual, const Above& above)
{
    PaintList& picture = m_canvas.m_picture;
    // Both counts are taken before the empty command is added. They tell where the inset belongs
    // among the commands and the hits.
    m_canvas.m_insets.push_back({canvas, visual, static_cast<uint32_t>(picture.commands.size()),
        static_cast<uint32_t>(m_canvas.m_hits.size()), above.brush.clip, above.brush.alpha,
        above.takesPointers});
    // What follows must not join what is drawn before the inset.
    picture.commands.push_back({{}, {}, {}, static_cast<uint32_t>(picture.indices.size()), 0});
}

} // namespace eng
