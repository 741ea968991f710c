#include "framework/IContext.h"
#include "inbox/messages/MessageCenterService.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/ScenerySetting.h"
#include "ui/widgets/ActionButtonWidget.h"

namespace Corvane {

/// Leads to the post, and there at once to the newest letter whose gift waits.
class MailButtonWidget final : public ActionButtonWidget {
    DESCRIBED(MailButtonWidget, ActionButtonWidget)
    FIELD(ScenerySettingId, m_Scenery);

    eng::Task<> Act() override
    {
        const eng::CancelToken life = eng::life(*this);
        const auto gift = Service<MessageCenterService>().GetNewestGift();
        co_await Service<ISceneryService>().Show(m_Scenery).WaitForShow();
        if (gift && !life.isCancelled())
            eng::detach(Service<MessageCenterService>().ShowMessage(*gift));
    }
};

} // namespace Corvane
