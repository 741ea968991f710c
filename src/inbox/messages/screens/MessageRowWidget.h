/*
 * A row that shows one message and reports clicks on it. Show remembers the message, the button's
 * listener tells Clicked, and whoever listens asks the row for its message.
 */
#pragma once

#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "inbox/messages/MessageSettings.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// A message in the list.
class MessageRowWidget final : public ScreenWidget {
    DESCRIBED(MessageRowWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Group>, m_Group);
    FIELD(eng::Handle<eng::Block>, m_IconFrame);
    FIELD(eng::Handle<eng::Image>, m_MessageIcon);
    FIELD(eng::Handle<TextHandler>, m_MessageTitle);
    FIELD(eng::Handle<TextHandler>, m_MessageDescription);
    FIELD(eng::Handle<TextHandler>, m_MessageCreatedDate);
    FIELD(eng::Handle<eng::Object>, m_NotificationGroup); // while it is new
    FIELD(eng::Handle<eng::Object>, m_RewardGroup); // while its reward waits
    FIELD(eng::Handle<GuiButton>, m_MessageButton);
    FIELD(float, m_DoneAlpha) = 0.62f; // of those that have nothing more to say

public:
    void Show(const MessageSettingId& message);
    const MessageSettingId& Message() const { return m_Message; }

    // Hands over the row and not just the id, because MessagesScreen also needs its position.
    eng::Notice<MessageRowWidget&> Clicked;

private:
    // Connected once, when the widget is created; later calls of Show leave the button alone.
    void created() override { m_MessageButton->SetListener({this, &MessageRowWidget::OnClick}); }
    void OnClick() { Clicked.tell(*this); }

    // Set by Show, so Message() means something only after that.
    MessageSettingId m_Message;
};

} // namespace Corvane
