#pragma once

#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

/// One row of the notices.
class GainNotice final : public eng::Component {
    DESCRIBED(GainNotice, eng::Component)
    FIELD(eng::Handle<eng::Block>, m_Frame);
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Count);
    FIELD(eng::Handle<TextHandler>, m_Text);

public:
    void Show(const InventoryItemCreateData& item, std::string_view count, std::string_view text);
};

/// Tells at the top of the screen what the player has got and no counter shows, or what was lost. Equal
/// things add up, and the newest stand on top.
class GainNotices final : public eng::Component {
    DESCRIBED(GainNotices, eng::Component)
    FIELD(eng::Handle<GainNotice>, m_Template);
    FIELD(LocalizedTermId, m_LostText); // {0}: what
    FIELD(int, m_Most) = 3;
    FIELD(float, m_Distance) = 108; // from one to the next
    FIELD(float, m_MoveSeconds) = 0.18f; // to come, to make room and to go
    FIELD(float, m_ReadSeconds) = 1.6f;
    FIELD(float, m_HeadHeight) = 116; // how much lower they stand where the screen has counters on top

public:
    enum class Fate { Gained, Lost };
    void Tell(const InventoryItemCreateData& item, Fate fate, bool isBelowHead);

private:
    struct Notice {
        InventoryItemCreateData Item;
        Fate ItsFate;
        eng::Handle<GainNotice> Row;
        float Age = 0; // real seconds
        float Place = 0; // 0: on top
    };
    void lateUpdate() override;
    void Write(const Notice& notice) const;

    std::vector<Notice> m_Notices; // the newest first
    float m_Head = 0;
};

} // namespace Corvane
