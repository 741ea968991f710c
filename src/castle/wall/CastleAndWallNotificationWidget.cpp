#include "castle/wall/CastleSkinService.h"
#include "castle/wall/WallSkinService.h"
#include "framework/IContext.h"
#include "ui/badges/INewNotificationService.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// A badge while the player can raise the castle or the wall, or hasn't seen a new look of them.
class CastleAndWallNotificationWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(CastleAndWallNotificationWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Notification);
    FIELD(bool, m_CheckForCastle) = false;
    FIELD(bool, m_CheckForWall) = false;
    INewNotificationService* m_NotificationService = nullptr;
    CastleSkinService* m_CastleService = nullptr;
    WallSkinService* m_WallService = nullptr;

    void Initialize(IContext& context) override
    {
        m_NotificationService = context.Services().Require<INewNotificationService>();
        m_CastleService = context.Services().Require<CastleSkinService>();
        m_WallService = context.Services().Require<WallSkinService>();
    }

    void OnShow(bool) override
    {
        m_CastleService->Changed.add({this, &CastleAndWallNotificationWidget::CheckForNotification});
        m_WallService->Changed.add({this, &CastleAndWallNotificationWidget::CheckForNotification});
        CheckForNotification();
    }
    void OnBeforeHide(bool, bool) override
    {
        m_CastleService->Changed.remove({this, &CastleAndWallNotificationWidget::CheckForNotification});
        m_WallService->Changed.remove({this, &CastleAndWallNotificationWidget::CheckForNotification});
    }

    void CheckForNotification() { m_Notification->setActive(IsCastleNews() || IsWallNews()); }
    bool IsCastleNews() const
    {
        return m_CheckForCastle
            && (m_CastleService->CanUpgradeCastle() || m_CastleService->HasNotification());
    }
    bool IsWallNews() const
    {
        return m_CheckForWall
            && (m_WallService->CanUpgradeWall()
                || std::ranges::any_of(m_WallService->GetWallSkins(), [this](const WallSkinSettingsId& skin) {
                       return m_NotificationService->HasNotification(skin->m_NewNotificationSettingID);
                   }));
    }
};

/// A badge while there is a look of the castle that the player hasn't seen.
class CastleSkinNotificationWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(CastleSkinNotificationWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_Notification);
    CastleSkinService* m_CastleService = nullptr;

    void Initialize(IContext& context) override
    {
        m_CastleService = context.Services().Require<CastleSkinService>();
    }
    void OnShow(bool) override { m_Notification->setActive(m_CastleService->HasNotification()); }
};

} // namespace Corvane
