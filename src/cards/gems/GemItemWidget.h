#pragma once

#include "core/Lifecycle.h"
#include "engine/ui/Block.h"
#include "engine/ui/Group.h"
#include "engine/ui/Image.h"
#include "inventory/widgets/RarityPips.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

class GemSettingCollection;

/// One gem: its kind and rarity, the gear that it fits, and whether it is locked or in use. Each of its marks
/// may be none.
class GemItemWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(GemItemWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Group>, m_CanvasGroup);
    FIELD(eng::Handle<GuiButton>, m_GuiButton);
    FIELD(eng::Handle<eng::Block>, m_Frame); // coloured by the rarity
    FIELD(eng::Handle<RarityPips>, m_Pips);
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<eng::Image>, m_SlotIcon);
    FIELD(eng::Handle<eng::Object>, m_LockedGroup);
    FIELD(eng::Handle<eng::Object>, m_EquippedGroup); // in any set
    FIELD(eng::Handle<eng::Object>, m_SelectedGroup);
    FIELD(eng::Handle<eng::Object>, m_NewGroup); // until the player has tapped it
    FIELD(eng::Handle<eng::Object>, m_BetterGroup); // than one that is in use

public:
    void SetGem(int uid);
    int GetGem() const { return m_GemUid; }
    void SetSelected(bool selected) const { m_SelectedGroup->setActive(selected); }
    void SetBetter(bool isBetter) const { m_BetterGroup->setActive(isBetter); }
    void SetAlpha(float alpha) const { m_CanvasGroup->setAlpha(alpha); }
    eng::Notice<GemItemWidget&> Clicked;

private:
    void Initialize(IContext& context) override;
    void OnClicked();

    const GemSettingCollection* m_Kinds = nullptr;
    int m_GemUid = -1;
};

} // namespace Corvane
