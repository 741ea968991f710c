#include "core/ui/KeywordLinkHandler.h"

#include "engine/ui/Label.h"

#include <limits>

namespace Corvane {

namespace {

/// What a link covers in one line of the text.
struct LinkBox {
    eng::Vec2 Low{std::numeric_limits<float>::max()};
    eng::Vec2 High{std::numeric_limits<float>::lowest()};

    void Add(const eng::LabelCharacter& character)
    {
        Low = {std::min(Low.x, character.low.x), std::min(Low.y, character.descender)};
        High = {std::max(High.x, character.high.x), std::max(High.y, character.ascender)};
    }
    bool IsEmpty() const { return Low.x > High.x; }
    bool Contains(eng::Vec2 point, eng::Vec2 padding = eng::Vec2(0)) const
    {
        return glm::all(glm::greaterThanEqual(point, Low - padding))
            && glm::all(glm::lessThan(point, High + padding));
    }
    float SquaredDistance(eng::Vec2 point) const
    {
        const eng::Vec2 way = point - glm::clamp(point, Low, High);
        return glm::dot(way, way);
    }
};

std::vector<LinkBox> BoxesOf(const eng::TextLink& link, const std::vector<eng::LabelCharacter>& characters)
{
    std::vector<LinkBox> boxes;
    int line = -1;
    const size_t end = std::min<size_t>(link.firstCharacter + link.characterCount, characters.size());
    for (size_t i = link.firstCharacter; i < end; ++i) {
        if (boxes.empty() || characters[i].line != line)
            boxes.emplace_back();
        line = characters[i].line;
        if (characters[i].isVisible)
            boxes.back().Add(characters[i]);
    }
    std::erase_if(boxes, [](const LinkBox& box) { return box.IsEmpty(); });
    return boxes;
}

} // namespace

void KeywordLinkHandler::SetLinkAction(std::string_view linkId, std::function<void()> action)
{
    m_LinkActions.erase(std::string(linkId));
    if (action)
        m_LinkActions.emplace(linkId, std::move(action));
}

int KeywordLinkHandler::FindLink(eng::Vec2 screenPoint, const eng::Camera* camera) const
{
    const auto local = m_Text ? m_Text->rectangle().toLocal(screenPoint, camera) : std::optional<eng::Vec2>();
    if (!local || m_Text->layout().links().empty())
        return -1;
    const eng::Rect area = m_Text->rectangle().area();
    const eng::Vec2 point = *local - eng::Vec2(area.x, area.y);
    const std::vector<eng::LabelCharacter> characters = m_Text->characters();
    const std::span<const eng::TextLink> links = m_Text->layout().links();

    int nearest = -1;
    float shortest = std::numeric_limits<float>::infinity();
    for (size_t i = 0; i < links.size(); ++i) {
        for (const LinkBox& box : BoxesOf(links[i], characters)) {
            if (box.Contains(point))
                return static_cast<int>(i);
            if (box.Contains(point, m_LinkPadding) && box.SquaredDistance(point) < shortest) {
                nearest = static_cast<int>(i);
                shortest = box.SquaredDistance(point);
            }
        }
    }
    return nearest;
}

void KeywordLinkHandler::pointerClicked(eng::PointerData& pointer)
{
    if (!m_Text || pointer.button != 0 || pointer.isDragging)
        return;
    const int link = FindLink(pointer.position, pointer.pressCamera);
    if (link < 0) {
        eng::sendAbove(object(), &eng::PointerClickHandler::pointerClicked, pointer);
        return;
    }
    const std::string id = m_Text->layout().links()[static_cast<size_t>(link)].id;
    const auto found = m_LinkActions.find(id);
    if (found != m_LinkActions.end()) {
        const std::function<void()> action
            = found->second; // it may write a new text, which drops the actions
        action();
    } else if (Display) {
        Display->ShowTooltip(id, PositionAnchorAtLink(link));
    }
}

bool KeywordLinkHandler::takes(eng::Vec2 screenPoint, const eng::Camera* camera) const
{
    return isRunning() && FindLink(screenPoint, camera) >= 0;
}

void KeywordLinkHandler::enabled()
{
    m_Text = get<eng::Label>();
    if (!m_Text)
        return;
    m_OriginalRaycastPadding = m_Text->pointerPadding();
    m_Text->setPointerPadding(m_OriginalRaycastPadding + eng::Vec4(m_LinkPadding, m_LinkPadding));
}

void KeywordLinkHandler::disabled()
{
    if (m_Text)
        m_Text->setPointerPadding(m_OriginalRaycastPadding);
}

eng::Rectangle& KeywordLinkHandler::PositionAnchorAtLink(int link)
{
    if (!m_LinkAnchor)
        m_LinkAnchor = &eng::createElement("LinkAnchor", object());
    const std::vector<eng::LabelCharacter> characters = m_Text->characters();
    LinkBox word, text;
    for (const LinkBox& part : BoxesOf(m_Text->layout().links()[static_cast<size_t>(link)], characters)) {
        word.Low = glm::min(word.Low, part.Low);
        word.High = glm::max(word.High, part.High);
    }
    for (const eng::LabelCharacter& character : characters)
        if (character.isVisible)
            text.Add(character);
    m_LinkAnchor->setAnchors(eng::Vec2(0), eng::Vec2(0));
    m_LinkAnchor->setOffsets({word.Low.x, text.Low.y}, {word.High.x, text.High.y});
    return *m_LinkAnchor;
}

} // namespace Corvane
