#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "framework/IContext.h"
#include "ui/dialogs/DefaultConfirmScreenData.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Asks a question. Every way to close it but the confirm button means no.
class DefaultConfirmScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(DefaultConfirmScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_TextHandler);
    FIELD(eng::Handle<GuiButton>, m_ConfirmButton);
    std::shared_ptr<DefaultConfirmScreenData> m_ConfirmScreenData;

    void Initialize(IContext&) override
    {
        m_ConfirmButton->SetListener({this, &DefaultConfirmScreen::OnConfirmed});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        auto* question = dataDelivery.Get<DefaultConfirmScreenData>();
        m_ConfirmScreenData = question ? question->shared_from_this() : nullptr;
        if (question) {
            question->Success = false;
            m_TextHandler->SetText(question->Text);
        }
        return eng::finished();
    }

    void OnConfirmed()
    {
        if (m_ConfirmScreenData)
            m_ConfirmScreenData->Success = true;
        eng::detach(Service<ISceneryService>().CloseTopScenery());
    }
};

eng::Task<bool> AskPlayer(ISceneryService& sceneries, ScenerySettingId confirmScenery, std::string text)
{
    const auto question = std::make_shared<DefaultConfirmScreenData>();
    question->Text = std::move(text);
    SceneryData data;
    data.Add(question);
    co_await sceneries.Show(confirmScenery, data).WaitForHide();
    co_return question->Success;
}

} // namespace Corvane
