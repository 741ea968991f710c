#include "core/ui/ImageExtensions.h"
#include "engine/assets/Asset.h"
#include "engine/render/ModelRenderer.h"
#include "events/IEventeryService.h"
#include "minigames/core/MiniGamesService.h"
#include "quests/system/QuestSystemService.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// The way into the minigame that runs: a guest before the castle, and a bubble above it. Without a game
/// there is neither.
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
    }

    void Refresh()
    {
        const BaseMiniGameBehaviour* game = Game();
        object().setActive(game != nullptr);
        m_TimerGroup->setActive(game && game->GetEndTime() < game->Now() + eng::TimeSpan::ofDays(1));
        if (!game)
            return SendAway();
        m_NotificationGroup->setActive(game->GetNews() == EventNews::Waiting);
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
