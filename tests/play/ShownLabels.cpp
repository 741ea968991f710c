/*
 * Finds label text that players would have trouble reading and returns the faults as lines of
 * text. Walk does this in two passes. Its constructor goes through the running canvases in drawing
 * order and notes lines of text and opaque covers, numbered by one shared counter. Faults then
 * drops the hidden lines and measures the rest against their clips, grounds, covers and one
 * another. It needs the first pass to be complete, since what covers a line is noted after it.
 */
#include "play/ShownLabels.h"

#include "designer/AllRoots.h"
#include "engine/base/RectOverlap.h"
#include "engine/ui/Block.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ClipArea.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/RecyclingList.h"
#include "settings/SettingsManager.h"
#include "ui/screens/ScreenView.h"
#include "ui/tooltips/KeywordTooltipsSetting.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <sstream>

namespace Corvane {

namespace {

constexpr float Smallest = 28; // of one em, on a canvas 1080 wide

/// All places are in units of a canvas 1080 wide (or 1920 high), from the window's lower left corner.
struct Clip {
    eng::Rect Area;
    bool ScrollsAcross = false, ScrollsUp = false; // then players reach what it cuts
};

// One line of a label's text, so a label of three lines can give three. The pointers lead into the
// live scene, which must not change while a Walk is in use.
struct Line {
    const eng::Label* Label;
    eng::Rect Place; // of its capitals
    eng::Rect Seen; // what the clips leave of it
    float Size; // of its smallest letters
    size_t Order; // later things are drawn above
    bool Scrolls;
    bool LeavesItsPlace; // it has no room there
    bool LeavesItsGround;
    const eng::Object* Screen;
};

struct Cover {
    eng::Rect Place;
    size_t Order;
    const eng::Object *Object, *Screen;
};

/// What the elements above mean for those below.
struct Above {
    float Alpha = 1;
    std::vector<Clip> Clips;
    const eng::Object* Screen = nullptr; // one that opens above another may cover any part of it
    bool IsInList = false; // that scrolls without one
    std::optional<eng::Rect> Ground{}; // the panel, sheet or button that holds them
};

struct Root {
    const eng::Canvas* Canvas;
    Above Around;
};

/// Of a keyword that stands there as designers write it.
std::string FindMark(const std::string& text)
{
    // The first keyword in the settings' order wins, so a text with two marks gives one of them.
    for (const KeywordTooltipSetup& keyword : SettingsManager::Get<KeywordTooltipsSetting>()->Keywords)
        if (const std::string mark = "[" + keyword.Tag + "]"; text.find(mark) != text.npos)
            return mark;
    return "";
}

float AreaOf(const eng::Rect& rect)
{
    return rect.width * rect.height;
}

class Walk {
public:
    Walk()
    {
        for (const eng::Canvas* canvas : AllOf<eng::Canvas>())
            if (canvas->isRunning() && !canvas->isNested() && canvas->space() != eng::CanvasSpace::World)
                m_Waiting.push_back({canvas, {1, {{m_Window}}}});
        while (!m_Waiting.empty()) { // the lowest first; it may hold others that have an order of their own
            const auto next = std::ranges::min_element(m_Waiting, {}, [](const Root& root) {
                return std::pair(root.Canvas->space() == eng::CanvasSpace::Overlay, root.Canvas->order());
            });
            // Copied before the erase, and not referred to: VisitInside may add to m_Waiting and
            // move its elements.
            const Root root = *next;
            m_Waiting.erase(next);
            VisitInside(root.Canvas->object(), root.Around);
        }
    }

    std::vector<std::string> Faults()
    {
        // Hidden lines go first, or they would be told as small or as lying across what players do
        // see.
        std::erase_if(m_Lines, [this](const Line& line) { return IsHidden(line); });
        for (const Line& line : m_Lines) {
            const bool isFlying = eng::path(line.Label).find("/Fly-overs") != std::string::npos; // it shrinks
            // The half keeps this in step with the rounding: 27.5 would be told as 28 and passes,
            // 27.4 is told as 27.
            if (line.Size < Smallest - 0.5f && !isFlying)
                Tell(line, "is only " + std::to_string(std::lround(line.Size)) + " high");
            if (line.LeavesItsPlace)
                Tell(line, "has too little room");
            if (line.LeavesItsGround)
                Tell(line, "is wider than what it stands on");
            if (AreaOf(line.Seen) < 0.97f * AreaOf(line.Place) && !line.Scrolls)
                Tell(line, "is cut");
            if (IsPartlyCovered(line) && !line.Scrolls)
                Tell(line, "is partly covered");
        }
        for (size_t i = 0; i < m_Lines.size(); ++i)
            for (size_t j = i + 1; j < m_Lines.size(); ++j)
                if (m_Lines[i].Label != m_Lines[j].Label && Meet(m_Lines[i], m_Lines[j]))
                    Tell(m_Lines[i], "lies across \"" + m_Lines[j].Label->text() + "\"");
        return std::move(m_Faults);
    }

private:
    void Visit(const eng::Object& object, const Above& above)
    {
        if (!object.isActive() || object.isDying())
            return;
        const eng::Rectangle* rectangle = eng::Rectangle::of(object);
        const eng::Canvas* canvas = rectangle ? rectangle->ownCanvas() : nullptr;
        // A canvas with an order of its own waits for its turn but keeps the alpha, clips, screen
        // and ground from above it. Another one that isn't running drops out with everything
        // inside.
        if (canvas && canvas->ordersItself())
            m_Waiting.push_back({canvas, above});
        else if (!canvas || canvas->isRunning())
            VisitInside(object, above);
    }

    // The surroundings come by value, so what is changed here reaches the children but not the
    // siblings.
    void VisitInside(const eng::Object& object, Above above)
    {
        if (const auto* group = object.get<eng::Group>(); group && group->isRunning())
            above.Alpha *= group->alpha();
        // Alphas multiply on the way down: two groups of 0.3 give 0.09, and the whole branch is
        // left out.
        if (above.Alpha < 0.1f)
            return;
        if (object.get<ScreenView>())
            above.Screen = &object;
        above.IsInList |= object.get<eng::RecyclingList>() != nullptr;
        if (const eng::Rectangle* rectangle = eng::Rectangle::of(object)) {
            // A component that covers becomes the ground for the object's later components and for
            // its children, in place of one from further up.
            for (const eng::Component* component : object.components())
                if (component->isRunning() && Note(*component, *rectangle, above))
                    above.Ground = PlaceOf(*rectangle, rectangle->area());
            // This comes after the object's own components, since the clip is meant for the
            // children alone.
            if (const auto* clip = object.get<eng::ClipArea>(); clip && clip->isRunning())
                above.Clips.push_back(ClipOf(*clip, *rectangle));
        }
        for (const eng::Object* child : object.children())
            Visit(*child, above);
    }

    /// True: it covers what is below.
    bool Note(const eng::Component& component, const eng::Rectangle& rectangle, const Above& above)
    {
        ++m_Order;
        if (const auto* label = dynamic_cast<const eng::Label*>(&component)) {
            if (label->shownColour().a * above.Alpha > 0.1f)
                Note(*label, rectangle, above);
            return false;
        }
        const auto* block = dynamic_cast<const eng::Block*>(&component);
        const auto* image = dynamic_cast<const eng::Image*>(&component);
        // An image that has a sprite isn't taken for a cover, whatever its alpha.
        const bool isCover = (block && block->tones().base.a > 0.6f) || (image && !image->shownSprite());
        const auto& graphic = dynamic_cast<const eng::Graphic*>(&component);
        if (!isCover || graphic->shownColour().a * above.Alpha < 0.6f)
            return false;
        eng::Rect place = PlaceOf(rectangle, rectangle.area());
        for (const Clip& clip : above.Clips)
            place = eng::overlap(place, clip.Area);
        m_Covers.push_back({place, m_Order, &component.object(), above.Screen});
        return true;
    }

    void Note(const eng::Label& label, const eng::Rectangle& rectangle, const Above& above)
    {
        if (const std::string mark = FindMark(label.text()); !mark.empty())
            m_Faults.push_back(
                eng::path(&label) + " shows " + mark + ": its TextHandler lacks m_ProcessKeywords");
        const eng::TextLayout& layout = label.layout();
        const auto glyphs = layout.glyphs();
        const eng::Rect box = rectangle.area();
        const eng::Vec2 excess = layout.size() - box.size();
        // Measured in the label's own units with some slack: in a box 200 wide, text of 208 passes
        // and 209 doesn't. A box without width or height sets no limit.
        const bool leavesItsPlace = box.width > 0 && box.height > 0 && (excess.x > 8 || excess.y > 16);
        for (const eng::TextLine& line : layout.lines()) {
            float most = 0, least = 1000;
            for (const eng::PlacedGlyph& glyph : glyphs.subspan(line.firstGlyph, line.glyphCount)) {
                most = std::max(most, glyph.size);
                least = std::min(least, glyph.size);
            }
            // Without glyphs, least would still be 1000, which is no size.
            if (most == 0 || line.width <= 0)
                continue;
            constexpr float Capitals = 0.68f;
            const eng::Rect ink{box.x + line.left, box.y + line.baseline, line.width, Capitals * most};
            const eng::Rect place = PlaceOf(rectangle, ink);
            eng::Rect seen = place;
            bool scrolls = false;
            for (const Clip& clip : above.Clips) {
                const eng::Rect left = eng::overlap(seen, clip.Area);
                scrolls |= (clip.ScrollsAcross && left.width < seen.width)
                    || (clip.ScrollsUp && left.height < seen.height);
                seen = left;
            }
            // The ratio of the heights turns glyph sizes into canvas units. Glyphs of 40 and 30
            // give ink 27.2 high; if its place is 24.48 high, the ratio is 0.9 and Size is 27,
            // which Faults calls too small.
            if (AreaOf(seen) > 0.02f * AreaOf(place))
                m_Lines.push_back({&label, place, seen, least * place.height / ink.height, m_Order,
                    scrolls || IsInList(above), leavesItsPlace, above.Ground && Leaves(seen, *above.Ground),
                    above.Screen});
        }
    }

    /// What lies mostly beside the ground has its place there.
    static bool Leaves(const eng::Rect& line, const eng::Rect& ground)
    {
        // With a ground from 100 to 300, a line from 90 to 290 has 95% of itself on it and sticks
        // out by 10, so it leaves. One from 280 to 400 has 17% on it and counts as standing
        // beside.
        return AreaOf(eng::overlap(line, ground)) > 0.6f * AreaOf(line)
            && (line.x < ground.x - 2 || line.right() > ground.right() + 2);
    }

    static bool IsInList(const Above& above)
    {
        return above.IsInList || std::ranges::any_of(above.Clips, [](const Clip& clip) {
            return clip.ScrollsAcross || clip.ScrollsUp;
        });
    }

    /// What is larger than its window moves in it: a list, or the calendar's days in step with its events.
    Clip ClipOf(const eng::ClipArea& area, const eng::Rectangle& rectangle) const
    {
        Clip clip{PlaceOf(rectangle, area.area())};
        // Compares the direct children with the element, with 1 to spare: content 2400 high in an
        // element of 900 scrolls up.
        for (const eng::Object* child : area.object().children())
            if (const eng::Rectangle* part = eng::Rectangle::of(*child)) {
                clip.ScrollsAcross |= part->size().x > rectangle.size().x + 1;
                clip.ScrollsUp |= part->size().y > rectangle.size().y + 1;
            }
        return clip;
    }

    /// The upright rectangle round a part of an element.
    eng::Rect PlaceOf(const eng::Rectangle& element, const eng::Rect& part) const
    {
        const eng::Camera* camera = element.canvas()->camera();
        eng::Vec2 low(1e9f), high(-1e9f);
        // All four corners are needed, because a turned element has its extremes at other corners
        // than an upright one. Without a camera, world units are taken as pixels.
        for (const eng::Vec2 corner : {eng::Vec2(part.x, part.y), eng::Vec2(part.right(), part.y),
                 eng::Vec2(part.x, part.top()), eng::Vec2(part.right(), part.top())}) {
            const eng::Vec3 world = element.object().toWorld(eng::Vec3(corner, 0));
            const eng::Vec2 pixel(camera ? camera->worldToScreen(world) : world);
            low = glm::min(low, pixel / m_Scale);
            high = glm::max(high, pixel / m_Scale);
        }
        return {low.x, low.y, high.x - low.x, high.y - low.y};
    }

    // One cover has to take the share alone; what several take is not added up. Of a line seen at
    // 300 by 20, which is 6000, a cover over 5500 hides it and one over 400 covers it partly.
    static bool Covers(const Cover& cover, const Line& line, float share)
    {
        return cover.Order > line.Order
            && AreaOf(eng::overlap(cover.Place, line.Seen)) > share * AreaOf(line.Seen);
    }
    bool IsHidden(const Line& line) const
    {
        // Covers from other screens count here, unlike in IsPartlyCovered.
        return std::ranges::any_of(m_Covers, [&](const Cover& cover) { return Covers(cover, line, 0.9f); });
    }
    bool IsPartlyCovered(const Line& line) const
    {
        return std::ranges::any_of(m_Covers, [&](const Cover& cover) {
            const bool strikesThrough = cover.Object->isBelow(line.Label->object());
            return cover.Screen == line.Screen && !strikesThrough && Covers(cover, line, 0.06f);
        });
    }

    static bool Meet(const Line& a, const Line& b)
    {
        const eng::Rect shared = eng::overlap(a.Seen, b.Seen);
        return a.Screen == b.Screen && shared.width > 6 && shared.height > 6;
    }

    void Tell(const Line& line, const std::string& what)
    {
        std::ostringstream text;
        text << '"' << line.Label->text() << "\" " << what << " (" << eng::path(line.Label) << ')';
        // A label with two cut lines would otherwise give the same words twice.
        if (std::ranges::find(m_Faults, text.str()) == m_Faults.end())
            m_Faults.push_back(text.str());
    }

    // These three must stay in this order, as the later ones are worked out from the earlier.
    const eng::Vec2 m_Pixels{eng::Camera::windowSize()};
    // The smaller ratio decides, so the window is at least 1080 by 1920 units: one of 540 by 1200
    // pixels has the scale 0.5 and is 1080 by 2400.
    const float m_Scale = std::min(m_Pixels.x / 1080, m_Pixels.y / 1920);
    const eng::Rect m_Window{0, 0, m_Pixels.x / m_Scale, m_Pixels.y / m_Scale};
    size_t m_Order = 0;
    std::vector<Line> m_Lines;
    std::vector<Cover> m_Covers;
    std::vector<Root> m_Waiting;
    std::vector<std::string> m_Faults;
};

} // namespace

std::vector<std::string> FindLabelFaults()
{
    return Walk().Faults();
}

} // namespace Corvane
