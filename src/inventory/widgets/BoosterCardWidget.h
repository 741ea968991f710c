#pragma once

#include "core/ui/TextHandler.h"
#include "inventory/InventoryItemCreateData.h"
#include "settings/GuidReference.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

class ICardService;

/// Beside an item that was won: pieces of a unit's card fill a bar towards its next level. Others have none.
class BoosterCardWidget final : public eng::Component {
    DESCRIBED(BoosterCardWidget, eng::Component)
    FIELD(eng::Handle<eng::Object>, m_ProgressGroup);
    FIELD(eng::Handle<ProgressBarWidget>, m_ProgressBar);
    FIELD(eng::Handle<TextHandler>, m_ProgressText);
    FIELD(eng::Handle<eng::Object>, m_UpgradeAvailableGroup); // once there are enough, and coins for it
    FIELD(AudioActionSettingsId, m_UpgradeAvailableSound);

public:
    /// The player has the pieces already.
    void SetItem(const InventoryItemCreateData& item, const ICardService& cards);
    void PlayCount(); // the bar appears as it was before, and fills

private:
    void ShowPieces(float won);

    int m_Before = 0, m_Won = 0, m_Needed = 0; // pieces; 0 needed: no card
    bool m_CanRise = false; // with all of them
};

} // namespace Corvane
