/*
 * Fills a sign on the empire's map and moves it. Show and ShowToCome both start with SetEvent,
 * which sets what running and locked events share, and then add what only their own kind has.
 * SetEvent also keeps the event id, which Open hands to the main scenery on a click. Pop and
 * TakeLeave only animate the sign.
 */
#include "events/empire/EmpireEventPointOfInterest.h"

#include "core/ui/ImageExtensions.h"
#include "engine/motion/Tweens.h"
#include "events/empire/EmpireEventBehaviour.h"
#include "events/eventery/EventData.h"
#include "inventory/IInventoryController.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

const EmpireEventSetting& EmpireEventPointOfInterest::SetEvent(
    const EventeryEventSettingId& event, bool isRunning)
{
    const auto& setting = dynamic_cast<const EmpireEventSetting&>(*event);
    m_Event = event;
    // TakeLeave ends at scale 0, so a sign that is used again must be brought back to full size.
    // Its tweens are killed first, or one still running would go on changing the scale.
    eng::tween::kill(object());
    object().setLocalScale(eng::Vec3(1));
    m_Button->SetListener({this, &EmpireEventPointOfInterest::Open});
    m_Button->setInteractable(isRunning);
    m_Medal->setHue(isRunning ? setting.m_RaritySettingId->Hue : "stone");
    m_Name->SetText(setting.m_EventName.GetTranslation());
    eng::detach(LoadSprite(m_Icon, setting.m_EventCalendarIcon));
    m_RunningGroup->setActive(isRunning);
    m_LockedGroup->setActive(!isRunning);
    // Show may turn this on again, so it has to call SetEvent first.
    m_NewGroup->setActive(false);
    const ItemSettingsID prize = FindPrize(setting);
    m_Prize->object().setActive(isRunning && prize.IsValid());
    if (prize.IsValid())
        m_Prize->SetItem({prize, 0});
    return setting;
}

/// The first thing that one has but once, and the player hasn't; or else what the ladder's end brings.
ItemSettingsID EmpireEventPointOfInterest::FindPrize(const EmpireEventSetting& setting) const
{
    for (const EmpireStageSettings& stage : setting.m_StageSettings)
        for (const EmpireSpecialReward& special : stage.SpecialRewards)
            if (!Service<IInventoryController>().HasItem(special.Item.Sid))
                return special.Item.Sid;
    // With every special reward owned, the last stage's first reward stands in. An empty list
    // gives an invalid id, for which SetEvent hides the slot.
    const ItemList& last = setting.GetStage(setting.GetStageCount() - 1).StageRewards;
    return last.empty() ? ItemSettingsID() : last.front().Sid;
}

void EmpireEventPointOfInterest::Show(const EmpireEventBehaviour& event)
{
    const EmpireEventSetting& setting = SetEvent(event.EventId(), true);
    m_Timer->SetEndTime(event.GetEndDateLocal());
    m_Progress->SetText(eng::format("{0}/{1}", event.GetWinCount(), setting.GetStageCount()));
    m_NewGroup->setActive(event.IsNew());
}

void EmpireEventPointOfInterest::ShowToCome(const EventeryEventSettingId& event)
{
    const EmpireEventSetting& setting = SetEvent(event, false);
    if (setting.m_CalendarUnlockCondition.IsValid())
        m_Unlock->SetText(setting.m_CalendarUnlockCondition->Translation());
}

void EmpireEventPointOfInterest::Open()
{
    Service<ISceneryService>().Show(
        Settings<EmpireEventsCommonSetting>().m_MainScenery, {EventData(m_Event)});
}

void EmpireEventPointOfInterest::Pop()
{
    // Finishes a Pop that is still running, so that two tweens don't pull at the same scale.
    eng::tween::complete(object());
    eng::tween::sequence()
        .append(eng::tween::scale(object(), 1.2f, 0.3).ease(eng::Ease::OutBack))
        .append(eng::tween::scale(object(), 1, 0.3).ease(eng::Ease::OutBack))
        .on(eng::Clock::Real);
}

void EmpireEventPointOfInterest::TakeLeave()
{
    // No click may open the event during the 2.9 seconds of the farewell (0.5 + 0.4 + 1.6 + 0.4).
    m_Button->setInteractable(false);
    eng::tween::sequence()
        .interval(0.5)
        .append(eng::tween::scale(object(), 1.5f, 0.4).ease(eng::Ease::OutBack))
        .interval(1.6)
        .append(eng::tween::scale(object(), 0, 0.4).ease(eng::Ease::InBack))
        .on(eng::Clock::Real);
}

} // namespace Corvane
