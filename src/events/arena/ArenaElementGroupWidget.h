#pragma once

#include "abilities/attributes/ElementWidget.h"
#include "events/EventIds.h"

namespace Corvane {

/// The elements that may fight in an arena this week.
class ArenaElementGroupWidget final : public ScreenWidget {
    DESCRIBED(ArenaElementGroupWidget, ScreenWidget)
    FIELD(EventeryEventSettingId, m_EventSettingId); // whose they are; empty: who has the widget tells
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<ElementWidget>, m_Element); // the first child of the content

public:
    void Show(const EventeryEventSettingId& event);

private:
    void OnShow(bool isOnTop) override;
};

} // namespace Corvane
