#include "core/ui/TextHandler.h"
#include "ui/dialogs/InfoScreenData.h"
#include "ui/dialogs/OkDialogData.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// Shows one text. Its template has a button that closes it.
class DefaultInfoScreen final : public SimpleScreen {
    DESCRIBED(DefaultInfoScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_TextHolder);

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        if (const auto* data = dataDelivery.Get<InfoScreenData>())
            m_TextHolder->SetText(data->Term.GetTranslation());
        if (const auto* data = dataDelivery.Get<OkDialogData>())
            m_TextHolder->SetText(data->Text);
        return eng::finished();
    }
};

} // namespace Corvane
