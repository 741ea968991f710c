#pragma once

#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "inventory/InventoryItemCreateData.h"
#include "inventory/widgets/RarityPips.h"
#include "ui/tooltips/ExplainedWidget.h"

namespace Corvane {

struct RewardItemPreview;

/// An amount of one item, in the colours of its rarity, with all its marks; those that the template lacks
/// don't show.
class ItemSlotWidget final : public ExplainedWidget {
    DESCRIBED(ItemSlotWidget, ExplainedWidget)
    FIELD(eng::Handle<eng::Block>, m_Frame); // may be none
    FIELD(eng::Handle<RarityPips>, m_Pips); // may be none
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Count);
    FIELD(eng::Handle<TextHandler>, m_Name);
    FIELD(eng::Handle<eng::Image>, m_GearIcon); // of a jewel: the gear that it fits
    FIELD(eng::Handle<eng::Object>, m_NewGroup);
    FIELD(eng::Handle<eng::Object>, m_LockedGroup); // the player keeps it from being used up
    FIELD(eng::Handle<eng::Object>, m_LostGroup);

public:
    /// One chest has no number. `uid`: which of the player's things it is, if they have it.
    void SetItem(const InventoryItemCreateData& item, int uid = -1);
    void SetPreview(const RewardItemPreview& preview); // what may come
    void SetCount(int count); // 0: without one
    void SetLost(bool isLost) { Mark(m_LostGroup, isLost); }

private:
    void SetRange(eng::Int2 count); // the least and the most
    TooltipScreenSceneryData Explain() const override;
    void ShowPicture(const eng::AssetAddress& icon, const RaritySettingId& rarity);
    void ShowOwned(int uid);
    static void Mark(const eng::Handle<eng::Object>& group, bool isShown)
    {
        if (group)
            group->setActive(isShown);
    }

    InventoryItemCreateData m_Item; // none for a preview
    std::string m_Description; // of a preview
};

} // namespace Corvane
