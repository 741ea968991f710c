#include "core/Lifecycle.h"
#include "engine/text/Texts.h"
#include "engine/ui/DropDown.h"
#include "framework/IContext.h"
#include "settings/CheckedClass.h"
#include "ui/screens/ScreenHolder.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/DropdownImageFillerWidget.h"

namespace Corvane {

/// Lets the player choose the language; all texts follow at once.
class LanguageSelectorWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(LanguageSelectorWidget, ScreenWidget)
    FIELD(eng::Handle<eng::DropDown>, m_DropDown);

    void Initialize(IContext&) override { m_DropDown->chosen.add({this, &LanguageSelectorWidget::OnChosen}); }

    void OnShow(bool) override
    {
        auto& texts = eng::Texts::current();
        std::vector<eng::DropDownOption> options;
        int chosen = 0;
        for (const eng::Language& language : texts.languages()) {
            if (language.code == texts.language().code)
                chosen = static_cast<int>(options.size());
            options.emplace_back().text = language.name;
        }
        m_DropDown->setOptions(std::move(options));
        m_DropDown->setSilently(chosen);
    }

    void OnChosen(int index)
    {
        auto& texts = eng::Texts::current();
        const std::string before = texts.language().code;
        texts.setLanguage(texts.languages()[static_cast<size_t>(index)].code);
        // Terms follow by themselves; texts that screens have put together are made anew when they are shown.
        if (texts.language().code != before)
            Service<ScreenHolder>().ShowAnew();
    }
};

namespace {

const CheckedClass<LanguageSelectorWidget> Checked([](const LanguageSelectorWidget& selector) {
    const auto* pictures = selector.get<DropdownImageFillerWidget>();
    const size_t languages = eng::Texts::current().languages().size();
    return !pictures || pictures->GetCount() == languages
        ? Mistakes()
        : Mistakes{"offers " + std::to_string(languages) + " languages, but there are "
              + std::to_string(pictures->GetCount()) + " m_DropDownIcons beside it"};
});

} // namespace

} // namespace Corvane
