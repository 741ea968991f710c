#include "core/LogOnce.h"
#include "framework/RegisterService.h"
#include "ui/badges/INewNotificationService.h"

namespace Corvane {
namespace {

/// Stands in for the badges, which don't exist yet: none ever appears.
class NoBadges final : public INewNotificationService {
    void AddNotification(const NewNotificationSettingID&) override { m_Tell(); }
    void RemoveNotification(const NewNotificationSettingID&) override { }
    bool HasNotification(const NewNotificationSettingID&) const override { return false; }

    LogOnce m_Tell{"NewNotificationService isn't built yet: badges don't appear"};
};

const RegisterService<NoBadges> Registered("NewNotificationService");

} // namespace
} // namespace Corvane
