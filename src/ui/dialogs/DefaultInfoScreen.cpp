#include "core/ui/TextHandler.h"
#include "ui/dialogs/InfoScreenData.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// Shows one text, and grows with it. Its template has a button that closes it.
class DefaultInfoScreen final : public SimpleScreen {
    DESCRIBED(DefaultInfoScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_TextHolder);
    FIELD(eng::Handle<eng::Rectangle>, m_Panel);

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        if (const auto* data = dataDelivery.Get<InfoScreenData>()) {
            m_TextHolder->SetText(data->Term.GetTranslation());
            MakeRoom();
        }
        return eng::finished();
    }

    float m_Height = 0; // of the panel as its template has it

    void MakeRoom()
    {
        if (m_Height == 0)
            m_Height = m_Panel->size().y;
        m_Panel->setSize(eng::Axis::Vertical, m_Height);
        const eng::Label& label = *m_TextHolder->GetLabel();
        const eng::Vec2 room = eng::Rectangle::require(label.object()).size();
        const float lacking = label.preferredSize(room.x).y - room.y;
        if (lacking > 0)
            m_Panel->setSize(eng::Axis::Vertical, m_Panel->size().y + lacking);
    }
};

} // namespace Corvane
