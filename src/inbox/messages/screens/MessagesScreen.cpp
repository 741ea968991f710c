/*
 * Lists the player's messages as rows and opens the one that is clicked. The rows' own templates
 * are loaded before the screen shows; from then on each change in MessageCenterService runs
 * Refresh, which fills the rows from a fresh list. A click leads to the detail screen, together
 * with the place of the row.
 */
#include "engine/ui/Canvases.h"
#include "engine/ui/ScrollView.h"
#include "inbox/messages/MessageCenterService.h"
#include "inbox/messages/MessageOnScreen.h"
#include "inbox/messages/screens/MessageRowWidget.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/IWidgetProvider.h"
#include "ui/screens/OwnTiles.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// All letters that the player has, the newest on top.
class MessagesScreen final : public SimpleScreen {
    DESCRIBED(MessagesScreen, SimpleScreen)
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<MessageRowWidget>, m_RowTemplate); // what each row is a copy of
    FIELD(eng::Handle<eng::Object>, m_EmptyGroup); // while there are none
    FIELD(std::vector<SettingsID<MessageCenterGroupSetting>>, m_Groups); // only theirs; none: all

    OwnTiles<MessageRowWidget> m_Rows;

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_ScrollRect->setNormalisedPosition({0, 1});
        // Loaded and awaited here because Refresh can't wait: it uses the rows as soon as Populate
        // returns.
        return m_Rows.Load(OwnRowsOf(GetMessages()), eng::life(*this));
    }
    void OnShow(bool) override
    {
        Follow(Service<MessageCenterService>().Changed, {this, &MessagesScreen::Refresh});
    }

    std::vector<MessageSettingId> GetMessages() const
    {
        std::vector<MessageSettingId> messages = Service<MessageCenterService>().GetMessages();
        // A message stays if at least one group has it, and the order is kept: of the letters C,
        // B, A and a group with A and B, B and A remain.
        if (!m_Groups.empty())
            std::erase_if(messages, [this](const MessageSettingId& message) {
                return std::ranges::none_of(m_Groups, [&](const auto& group) {
                    // Kept in a variable, since the search and the end it is compared with must
                    // belong to the same list.
                    const auto theirs = group->GetAllSettingIds();
                    return std::ranges::find(theirs, message) != theirs.end();
                });
            });
        return messages;
    }
    // One entry for each message, also an empty one where it has no template, so that positions
    // match those of the messages.
    static std::vector<eng::AssetAddress> OwnRowsOf(const std::vector<MessageSettingId>& messages)
    {
        std::vector<eng::AssetAddress> rows;
        for (const MessageSettingId& message : messages)
            rows.push_back(message->OverviewItemTemplate);
        return rows;
    }
    void Refresh()
    {
        const std::vector<MessageSettingId> messages = GetMessages();
        const std::vector<MessageRowWidget*> rows
            = m_Rows.Populate(*m_Content, *m_RowTemplate, OwnRowsOf(messages), Widgets());
        // Row i belongs to message i. The listeners are cleared before one is added, or a row that
        // is used again would open its letter several times per click.
        for (size_t i = 0; i < rows.size(); ++i) {
            rows[i]->Show(messages[i]);
            rows[i]->Clicked.clear();
            rows[i]->Clicked.add({this, &MessagesScreen::Open});
        }
        m_EmptyGroup->setActive(messages.empty());
    }

    void Open(MessageRowWidget& row)
    {
        const ScenerySettingId& letter
            = Settings<MessageCenterSettingCollection>().m_MessageDetailScreenSettingId;
        // The position lets MessageScreen put its lit copy of the row exactly over this one.
        Service<ISceneryService>().Show(letter, {MessageOnScreen(row.Message(), row.object().position())});
    }
};

} // namespace Corvane
