#include "engine/assets/Asset.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/ScrollView.h"
#include "inbox/messages/MessageCenterService.h"
#include "inbox/messages/MessageOnScreen.h"
#include "inbox/messages/screens/MessageRowWidget.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/IWidgetProvider.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// All letters that the player has, the newest on top.
class MessagesScreen final : public SimpleScreen {
    DESCRIBED(MessagesScreen, SimpleScreen)
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<MessageRowWidget>, m_RowTemplate); // what each row is a copy of
    FIELD(eng::Handle<eng::Object>, m_EmptyGroup); // while there are none

    std::map<std::string, eng::Asset<MessageRowWidget>> m_OwnTemplates; // by address
    std::vector<const MessageRowWidget*> m_Originals; // of the rows, in their order
    std::vector<eng::Handle<MessageRowWidget>> m_Rows;

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_ScrollRect->setNormalisedPosition({0, 1});
        for (const MessageSettingId& message : Service<MessageCenterService>().GetMessages()) {
            const eng::AssetAddress& own = message->OverviewItemTemplate;
            if (!own.isEmpty() && !m_OwnTemplates.contains(own.text()))
                m_OwnTemplates[own.text()] = co_await eng::load<MessageRowWidget>(own, eng::life(*this));
        }
    }
    void OnShow(bool) override
    {
        Follow(Service<MessageCenterService>().Changed, {this, &MessagesScreen::Refresh});
    }

    void Refresh()
    {
        const std::vector<MessageSettingId> messages = Service<MessageCenterService>().GetMessages();
        std::vector<const MessageRowWidget*> originals;
        for (const MessageSettingId& message : messages) {
            const auto own = m_OwnTemplates.find(message->OverviewItemTemplate.text());
            originals.push_back(own == m_OwnTemplates.end() ? &*m_RowTemplate : own->second.get());
        }
        if (originals != m_Originals)
            MakeRows(std::move(originals));
        for (size_t i = 0; i < m_Rows.size(); ++i)
            m_Rows[i]->Show(messages[i]);
        m_EmptyGroup->setActive(messages.empty());
    }
    void MakeRows(std::vector<const MessageRowWidget*> originals)
    {
        for (const eng::Handle<MessageRowWidget>& row : std::exchange(m_Rows, {}))
            Widgets().DestroyWidget(row->object());
        for (const MessageRowWidget* original : originals) {
            MessageRowWidget& row = Widgets().InstantiateWidget(*original, *m_Content);
            row.object().setActive(true);
            row.Clicked.add({this, &MessagesScreen::Open});
            m_Rows.emplace_back(&row);
        }
        m_Originals = std::move(originals);
    }

    void Open(MessageRowWidget& row)
    {
        const ScenerySettingId& letter
            = Settings<MessageCenterSettingCollection>().m_MessageDetailScreenSettingId;
        Service<ISceneryService>().Show(letter, {MessageOnScreen(row.Message(), row.object().position())});
    }
};

} // namespace Corvane
