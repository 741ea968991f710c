#pragma once

#include "abilities/AbilityIds.h"
#include "castle/CastleIds.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Image.h"
#include "ui/LocalizedTermId.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// A figure of a wall, and how much better it will be.
class WallAttributeWidget final : public ScreenWidget {
    DESCRIBED(WallAttributeWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Value);
    FIELD(LocalizedTermId, m_TotalTerm); // {0}: one that a skill has a part in; the page shows that, too
    FIELD(eng::Handle<TextHandler>, m_Gain);

public:
    /// At that level of the wall, and at the next: the same when there is none.
    void SetData(const WallSkinSettingsId& wall, const AttributeSettingId& attribute, int level, int next);
    bool HasUpgrade() const { return m_HasUpgrade; }

private:
    bool m_HasUpgrade = false;
};

} // namespace Corvane
