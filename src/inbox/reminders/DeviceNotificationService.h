#pragma once

#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"
#include "framework/IGameState.h"
#include "framework/UsesContext.h"
#include "inbox/IDeviceNotificationService.h"

namespace Corvane {

class NotificationSetting;
class NotificationsData;

/// Plans reminders for the player's waking hours. Each start of the game hands the device all that are still
/// ahead anew, since devices forget them.
class DeviceNotificationService final : public IDeviceNotificationService,
                                        public IInitializeWithContextAsync,
                                        public IStarteableWithContext,
                                        public IGameState,
                                        public UsesContext {
public:
    eng::Task<> InitializeAsync(IContext& context) override;
    void OnStart(IContext& context) override;

    void CreateNotification(const NotificationSettingId& id, eng::DateTime utc) override;
    void CancelNotifications(const NotificationSettingId& id) override;
    bool IsNotificationPlanned(const NotificationSettingId& id) const override;
    bool IsEnabled() const override;
    void SetNotificationState(bool enabled) override;

private:
    eng::Task<> Enable();
    eng::Task<bool> AskPermission(); // in its turn among the platform's prompts
    void OnAppGamePause(bool isPaused) override;
    void PlanAnew();
    void OnCaughtUp(eng::TimeSpan) { PlanAnew(); }
    void PlanGameNotifications();
    bool Post(const NotificationSetting& setting, eng::DateTime local, int id) const;
    int NextId() const;

    NotificationsData* m_Data = nullptr;
    bool m_IsAllowed = false;
    bool m_IsAsking = false;
};

} // namespace Corvane
