#pragma once

#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "events/empire/EmpireSettings.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

class EmpireEventBehaviour;

/// The sign below a place of the map: who needs help there, for how long, and how far the player has come.
class EmpireEventPointOfInterest final : public ScreenWidget {
    DESCRIBED(EmpireEventPointOfInterest, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Block>, m_Medal); // in the colour of the rarity
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Name);
    FIELD(eng::Handle<eng::Object>, m_RunningGroup);
    FIELD(eng::Handle<TimerWidget>, m_Timer);
    FIELD(eng::Handle<TextHandler>, m_Progress);
    FIELD(eng::Handle<ItemSlotWidget>, m_Prize); // what it's worth going there for
    FIELD(eng::Handle<eng::Object>, m_NewGroup);
    FIELD(eng::Handle<eng::Object>, m_LockedGroup); // of one that is still to come
    FIELD(eng::Handle<TextHandler>, m_Unlock);

public:
    void Show(const EmpireEventBehaviour& event);
    void ShowToCome(const EventeryEventSettingId& event);

    void Pop(); // look here
    void TakeLeave(); // all is done

private:
    const EmpireEventSetting& SetEvent(const EventeryEventSettingId& event, bool isRunning);
    void Open();
    ItemSettingsID FindPrize(const EmpireEventSetting& setting) const;

    EventeryEventSettingId m_Event;
};

} // namespace Corvane
