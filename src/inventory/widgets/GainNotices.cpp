/*
 * Lists what the player gained or lost as rows that fade in, stay to be read and fade out. Tell
 * adds to a matching row or puts a new one in front, and lateUpdate ages the rows, moves them and
 * destroys those that are over. A row's index in m_Notices is the place it moves to, so the order
 * of that list is the order on screen.
 */
#include "inventory/widgets/GainNotices.h"

#include "core/ui/ImageExtensions.h"
#include "engine/tasks/Time.h"
#include "engine/ui/Group.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"

namespace Corvane {

void GainNotice::Show(const InventoryItemCreateData& item, std::string_view count, std::string_view text)
{
    // The item's own rarity comes first, and that of its settings stands in when it has none.
    const RaritySettingId rarity = item.Rid.IsEmpty() ? item.Sid->GetItemRarity() : item.Rid;
    if (rarity.IsValid())
        m_Frame->setHue(rarity->Hue);
    eng::detach(LoadSprite(m_Icon, item.Sid->ItemIcon()));
    m_Count->SetText(count);
    m_Count->object().setActive(!count.empty());
    m_Text->SetText(text);
}

void GainNotices::Tell(const InventoryItemCreateData& item, Fate fate, bool isBelowHead)
{
    if (!item.Sid.IsValid())
        return;
    m_Head = isBelowHead ? m_HeadHeight : 0;
    // A row that has begun to fade out no longer matches, so the same item then gets a new one.
    const auto same = std::ranges::find_if(m_Notices, [&](const Notice& notice) {
        return notice.Item.Sid == item.Sid && notice.Item.Rid == item.Rid && notice.ItsFate == fate
            && notice.Age < m_MoveSeconds + m_ReadSeconds;
    });
    if (same != m_Notices.end()) {
        same->Item.Count = AddCounts(same->Item.Count, item.Count);
        // Gives the full reading time again without a new fade in. With 0.5 seconds to move, an
        // age of 1.5 goes back to 0.5, while 0.2 stays.
        same->Age = std::min(same->Age, m_MoveSeconds);
        return Write(*same);
    }
    GainNotice& row = eng::copy(*m_Template, &object());
    row.object().setActive(true);
    m_Notices.insert(m_Notices.begin(), {item, fate, &row});
    Write(m_Notices.front());
    // The oldest rows are at the back and go first. The object is destroyed before its entry,
    // which holds the pointer to it.
    while (m_Notices.size() > static_cast<size_t>(m_Most)) {
        eng::destroy(&m_Notices.back().Row->object());
        m_Notices.pop_back();
    }
}

void GainNotices::Write(const Notice& notice) const
{
    const std::string name = notice.Item.Sid->GetItemName();
    // An empty count makes Show hide the number, so a loss has just its text.
    if (notice.ItsFate == Fate::Lost)
        notice.Row->Show(notice.Item, "", m_LostText.GetTranslationFormatted(name));
    else
        notice.Row->Show(notice.Item, "+" + FlyOverDamageFormatter::Format(notice.Item.Count), name);
}

void GainNotices::lateUpdate()
{
    const float seconds = eng::realFrameTime(), step = seconds / m_MoveSeconds;
    for (size_t i = 0; i < m_Notices.size(); ++i) {
        Notice& notice = m_Notices[i];
        notice.Age += seconds;
        // Moves towards the index by at most one place in m_MoveSeconds, so rows glide when a new
        // one pushes them on.
        notice.Place += std::clamp(static_cast<float>(i) - notice.Place, -step, step);
        const float left = 2 * m_MoveSeconds + m_ReadSeconds - notice.Age;
        // Rises at the start and falls at the end of a row's life. With 0.5 to move and 2 to read,
        // a life lasts 3 seconds, and ages 0.25 and 2.75 both give 0.5.
        const float shown = std::clamp(std::min(notice.Age, left) / m_MoveSeconds, 0.f, 1.f);
        notice.Row->object().getOrAdd<eng::Group>().setAlpha(shown);
        // A row at half strength is 20 off its place, and at full strength none.
        eng::Rectangle::require(notice.Row->object())
            .setPosition({0, (1 - shown) * 40 - notice.Place * m_Distance - m_Head});
    }
    // Done after the loop, so that no index shifts while the rows are being placed.
    std::erase_if(m_Notices, [&](const Notice& notice) {
        const bool isOver = notice.Age >= 2 * m_MoveSeconds + m_ReadSeconds;
        if (isOver)
            eng::destroy(&notice.Row->object());
        return isOver;
    });
}

} // namespace Corvane
