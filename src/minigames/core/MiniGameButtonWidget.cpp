#include "core/ui/ImageExtensions.h"
#include "engine/assets/Asset.h"
#include "engine/render/ModelRenderer.h"
#include "events/IEventeryService.h"
#include "events/eventery/EventSchedulerSettings.h"
#include "minigames/core/MiniGamesService.h"
#include "quests/system/QuestSystemService.h"
#include "ui/conditions/ConditionWrapperSetting.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/tooltips/Tooltip.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/TimerWidget.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

/// The way into the minigame that runs: a guest before the castle, and a bubble above it. Shortly before the
/// first one opens there is a bubble with a lock, later without a game nothing.
class MiniGameButtonWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(MiniGameButtonWidget, ScreenWidget)
    FIELD(bool, m_HolidayEvent) = false;
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Image>, m_IconImage); // its tickets
    FIELD(eng::Handle<eng::Object>, m_NotificationGroup);
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget);
    FIELD(eng::Handle<eng::Object>, m_TimerGroup); // only on the last day
    FIELD(eng::Vec3, m_GuestPlace); // in the world
    FIELD(eng::Vec3, m_GuestAngles);
    FIELD(float, m_GuestScale) = 0; // 0: the bubble is all there is of it
    FIELD(EventSchedulerGroupSettingId, m_EventSchedulerGroup); // brings the games; empty: no lock
    FIELD(std::unique_ptr<Condition>, m_AnnouncedCondition); // from then on players see the lock
    FIELD(eng::Handle<eng::Object>, m_LockedGroup); // may be none
    eng::Handle<eng::Object> m_Guest;
    EventeryEventSettingId m_GuestOf;

    void Initialize(IContext&) override { m_Button->SetListener({this, &MiniGameButtonWidget::Open}); }
    void OnShow(bool) override
    {
        Follow(Service<IEventeryService>().Changed, {this, &MiniGameButtonWidget::Refresh});
        Follow(Service<QuestSystemService>().Changed, {this, &MiniGameButtonWidget::Refresh});
    }
    void destroyed() override
    {
        SendAway();
        ScreenWidget::destroyed();
    }

    const BaseMiniGameBehaviour* Game() const
    {
        return Service<MiniGamesService>().GetRunning(m_HolidayEvent);
    }
    void Open()
    {
        if (const BaseMiniGameBehaviour* game = Game())
            eng::detach(Service<MiniGamesService>().Open(game->EventId()));
        else
            ShowLocked();
    }
    bool IsLocked() const
    {
        return !m_EventSchedulerGroup.IsEmpty()
            && !Service<IEventeryService>().IsSchedulerGroupUnlocked(m_EventSchedulerGroup)
            && IsTrue(m_AnnouncedCondition.get(), Context());
    }
    void ShowLocked() const
    {
        const std::vector<ScheduledEvent> games = m_EventSchedulerGroup->GetEvents(Service<ITimeService>());
        if (games.empty())
            return;
        const EventeryEventSetting& game = *games.front().EventId;
        TooltipScreenSceneryData told;
        told.Title = game.m_EventName.GetTranslation();
        told.Text = game.m_CalendarUnlockCondition->Translation();
        told.Anchor = &eng::Rectangle::require(m_Button->object());
        ShowTooltip(Context(), std::move(told));
    }

    void Refresh()
    {
        const BaseMiniGameBehaviour* game = Game();
        const bool isLocked = !game && IsLocked();
        object().setActive(game || isLocked);
        m_IconImage->object().setActive(!isLocked);
        if (m_LockedGroup)
            m_LockedGroup->setActive(isLocked);
        if (!game) {
            m_NotificationGroup->setActive(false);
            m_TimerGroup->setActive(false);
            return SendAway();
        }
        m_NotificationGroup->setActive(game->GetNews() != EventNews::None);
        m_TimerGroup->setActive(game->GetEndTime() < game->Now() + eng::TimeSpan::ofDays(1));
        m_TimerWidget->SetEndTime(game->GetEndDateLocal());
        eng::detach(LoadSprite(m_IconImage, game->BaseSettings().m_CurrencySettingId->ItemIcon()));
        if (m_GuestScale > 0 && (!m_Guest || m_GuestOf != game->EventId()))
            eng::detach(Invite(game->EventId()));
    }

    eng::Task<> Invite(EventeryEventSettingId event)
    {
        SendAway();
        m_GuestOf = event;
        const eng::AssetAddress address = dynamic_cast<const MiniGameBaseSettings&>(*event).m_HubGuest;
        if (address.isEmpty())
            co_return;
        const auto guest = co_await eng::load<eng::ModelRenderer>(address, eng::life(*this));
        if (m_GuestOf != event || m_Guest) // it left meanwhile, or came by another way
            co_return;
        m_Guest = &eng::copy(guest->object());
        m_Guest->setLocalPosition(m_GuestPlace);
        m_Guest->setLocalAngles(m_GuestAngles);
        m_Guest->setLocalScale(eng::Vec3(m_GuestScale));
    }
    void SendAway()
    {
        m_GuestOf = {};
        if (m_Guest)
            eng::destroy(m_Guest);
    }
};

} // namespace Corvane
