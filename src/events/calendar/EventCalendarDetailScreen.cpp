/*
 * Shows one calendar run in detail, for instance when it is tapped but can't be opened. Setup
 * copies the event data it is given, fills in texts, icon and rewards once, and sets both timers.
 * After that each update only asks the clock again and switches which of the time displays and the
 * button are visible. So a run that begins or ends while the screen is up changes its look without
 * being loaded anew.
 */
#include "cards/AvatarItemSettings.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "engine/text/Texts.h"
#include "engine/ui/Block.h"
#include "events/calendar/EventCalendarService.h"
#include "events/calendar/EventCalendarSettings.h"
#include "events/eventery/EventeryEventSetting.h"
#include "inventory/IInventoryController.h"
#include "inventory/widgets/InventoryRewardsWidget.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// What players can know of an event that they can't open: when it comes, what it takes, what can be won.
/// Should it begin meanwhile, there is a way to it.
class EventCalendarDetailScreen final : public SimpleScreen {
    DESCRIBED(EventCalendarDetailScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Block>, m_Face); // in the colour of its kind
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Name);
    FIELD(eng::Handle<TextHandler>, m_Kind);
    FIELD(eng::Handle<TextHandler>, m_DescriptionText);
    FIELD(eng::Handle<TextHandler>, m_UnlockText);
    // One of these is shown.
    FIELD(eng::Handle<eng::Object>, m_LockedGroup);
    FIELD(eng::Handle<TimerWidget>, m_StartsIn);
    FIELD(eng::Handle<TimerWidget>, m_EndsIn);
    FIELD(eng::Handle<TextHandler>, m_ExpiredText);
    FIELD(eng::Handle<InventoryRewardsWidget>, m_Rewards);
    FIELD(eng::Handle<GuiButton>, m_OpenButton);
    EventCalendarInfo m_Event;

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_Event = *dataDelivery.Require<EventCalendarInfo>();
        m_Face->setHue(m_Event.Type.IsValid() ? m_Event.Type->GroupHue : "stone");
        m_Name->SetText(m_Event.Name);
        m_Kind->SetText(m_Event.Type.IsValid() ? m_Event.Type->GroupName.GetTranslation() : "");
        m_DescriptionText->SetText(m_Event.Description);
        m_UnlockText->SetText(m_Event.Unlock);
        m_LockedGroup->setActive(!m_Event.IsUnlocked);
        // Can be set once: whether the event was won is fixed in the copy, so the term doesn't
        // change while the screen is up.
        m_ExpiredText->SetText(eng::translate(m_Event.GetEndTerm()));
        m_StartsIn->SetEndTime(m_Event.Start);
        m_EndsIn->SetEndTime(m_Event.End);
        m_OpenButton->SetListener({this, &EventCalendarDetailScreen::Open});
        ShowTime();
        ItemList rewards = m_Event.Event.IsValid() ? m_Event.Event->GetTopRewards() : ItemList();
        std::erase_if(rewards, [this](const InventoryItemCreateData& reward) { // he gets something else
            return dynamic_cast<const AvatarItemSettings*>(reward.Sid.GetSettings())
                && Service<IInventoryController>().HasItem(reward.Sid);
        });
        m_Rewards->LoadRewards(rewards);
        return LoadSprite(m_Icon, m_Event.Icon);
    }
    void OnUpdate(float, bool) override { ShowTime(); }

    void ShowTime()
    {
        // An unlocked run shows exactly one of the three, a locked one none. Expired goes before
        // upcoming, as a completed run counts as expired even if its start is still ahead.
        const eng::DateTime now = Service<ITimeService>().Now();
        const bool isExpired = m_Event.IsExpired(now), isUpcoming = m_Event.IsUpcoming(now);
        m_ExpiredText->object().setActive(m_Event.IsUnlocked && isExpired);
        m_StartsIn->object().setActive(m_Event.IsUnlocked && isUpcoming && !isExpired);
        m_EndsIn->object().setActive(m_Event.IsUnlocked && !isUpcoming && !isExpired);
        // Without a scenery the service would just show the details again, so there is no button
        // then.
        m_OpenButton->object().setActive(m_Event.IsOpen(now) && !m_Event.Scenery.IsEmpty());
    }
    void Open()
    {
        // The closing isn't waited for. The service checks the time once more, so a run that ended
        // just now leads back to its details.
        eng::detach(Service<ISceneryService>().CloseTopScenery());
        Service<EventCalendarService>().Open(m_Event);
    }
};

} // namespace Corvane
