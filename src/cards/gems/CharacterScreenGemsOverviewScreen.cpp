#include "cards/CharacterInventoryService.h"
#include "cards/GemTexts.h"
#include "cards/gems/GemSetting.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// A kind of gem, and what all of its kind in the gear do together.
class GemSlotSimpleWidget final : public ScreenWidget {
    DESCRIBED(GemSlotSimpleWidget, ScreenWidget)
    FIELD(eng::Handle<TextHandler>, m_TextHandler);
    FIELD(eng::Handle<eng::Image>, m_GemTypeImage);

public:
    void SetData(const GemCumulativeDescription& description) const
    {
        m_TextHandler->SetText(description.Text);
        eng::detach(LoadSprite(m_GemTypeImage, description.Kind->GemTypeIcon));
    }
};

/// Sums up what the gems of the selected set do.
class CharacterScreenGemsOverviewScreen final : public SimpleScreen {
    DESCRIBED(CharacterScreenGemsOverviewScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<GemSlotSimpleWidget>, m_Widget); // what each row is a copy of
    FIELD(eng::Handle<eng::Object>, m_NoGemsGroup);

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        const auto texts = DescribeEquippedGems(Service<CharacterInventoryService>());
        const auto rows = PopulateChildWidgets(*m_Content, *m_Widget, texts.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < texts.size(); ++i)
            rows[i]->SetData(texts[i]);
        m_NoGemsGroup->setActive(texts.empty());
        return eng::finished();
    }
};

} // namespace Corvane
