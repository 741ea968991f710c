#pragma once

#include "abilities/AbilityIds.h"
#include "engine/ui/Image.h"
#include "ui/LocalizedTermId.h"
#include "ui/tooltips/ExplainedWidget.h"

namespace Corvane {

/// The sign of an element. Whoever touches it reads which one it is, and what that means.
class ElementWidget final : public ExplainedWidget {
    DESCRIBED(ElementWidget, ExplainedWidget)
    FIELD(LocalizedTermId, m_Text) = LocalizedTermId("ELEMENT_INFO");

public:
    void SetElement(const ElementSettingId& element); // none: it hides

private:
    void attached() override { object().getOrAdd<eng::Image>(); }
    TooltipScreenSceneryData Explain() const override;

    ElementSettingId m_Element;
};

} // namespace Corvane
