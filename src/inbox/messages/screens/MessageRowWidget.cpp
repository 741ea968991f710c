/*
 * Fills a row of the list from a message's setting and from its state in MessageCenterService.
 * Each call sets all parts again, so a row can change to another message.
 */
#include "inbox/messages/screens/MessageRowWidget.h"

#include "core/ui/ImageExtensions.h"
#include "inbox/messages/MessageCenterService.h"
#include "userdata/time/ShortDate.h"

namespace Corvane {

void MessageRowWidget::Show(const MessageSettingId& message)
{
    const auto& messages = Service<MessageCenterService>();
    m_Message = message;
    m_IconFrame->setHue(message->m_Hue);
    // Not waited for: the texts appear at once and the icon follows.
    eng::detach(LoadSprite(m_MessageIcon, message->m_Icon));
    m_MessageTitle->SetText(message->m_Title.GetTranslation());
    m_MessageDescription->SetText(message->m_ShortDescription.GetTranslation());
    m_MessageCreatedDate->SetText(ShortDate(messages.GetDateUtc(message), Service<ITimeService>()));
    const bool isNew = messages.IsNew(message), hasReward = messages.HasReward(message);
    m_NotificationGroup->setActive(isNew);
    m_RewardGroup->setActive(hasReward);
    // Either a new message or a waiting reward keeps the row at full strength.
    m_Group->setAlpha(isNew || hasReward ? 1 : m_DoneAlpha);
}

} // namespace Corvane
