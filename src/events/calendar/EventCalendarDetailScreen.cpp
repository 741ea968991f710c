#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "engine/text/Texts.h"
#include "engine/ui/Block.h"
#include "events/calendar/EventCalendarInfo.h"
#include "events/calendar/EventCalendarSettings.h"
#include "events/eventery/EventeryEventSetting.h"
#include "inventory/widgets/InventoryRewardsWidget.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// What players can know of an event that they can't open: when it comes, what it takes, what can be won.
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

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto& event = *dataDelivery.Require<EventCalendarInfo>();
        const eng::DateTime now = Service<ITimeService>().Now();
        const bool isExpired = event.IsExpired(now), isUpcoming = event.IsUpcoming(now);
        m_Face->setHue(event.Type.IsValid() ? event.Type->GroupHue : "stone");
        m_Name->SetText(event.Name);
        m_Kind->SetText(event.Type.IsValid() ? event.Type->GroupName.GetTranslation() : "");
        m_DescriptionText->SetText(event.Description);
        m_UnlockText->SetText(event.Unlock);
        m_LockedGroup->setActive(!event.IsUnlocked);
        m_ExpiredText->object().setActive(event.IsUnlocked && isExpired);
        m_ExpiredText->SetText(eng::translate(event.GetEndTerm()));
        m_StartsIn->object().setActive(event.IsUnlocked && isUpcoming && !isExpired);
        m_StartsIn->SetEndTime(event.Start);
        m_EndsIn->object().setActive(event.IsUnlocked && !isUpcoming && !isExpired);
        m_EndsIn->SetEndTime(event.End);
        m_Rewards->LoadRewards(event.Event.IsValid() ? event.Event->GetTopRewards() : ItemList());
        return LoadSprite(m_Icon, event.Icon);
    }
};

} // namespace Corvane
