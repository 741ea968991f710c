#pragma once

#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Group.h"
#include "quests/profile/ProfileLookWidget.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// Something to wear, shown on the player's own look.
class ProfileTileWidget final : public ScreenWidget {
    DESCRIBED(ProfileTileWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Block>, m_Face); // in the colour of its rarity ...
    FIELD(RaritySettingId, m_PlainRarity); // ... but for this one
    FIELD(eng::Handle<ProfileLookWidget>, m_Look);
    FIELD(eng::Handle<eng::Object>, m_Portrait); // for pictures and frames
    FIELD(eng::Handle<eng::Object>, m_Banner); // for what the name wears
    FIELD(eng::Handle<eng::Group>, m_Faded); // while the player can't have it
    FIELD(eng::Handle<eng::Object>, m_SelectGroup);
    FIELD(eng::Handle<eng::Object>, m_EquipGroup);
    FIELD(eng::Handle<eng::Object>, m_LockedGroup);
    FIELD(eng::Handle<eng::Image>, m_PassSign); // instead of the lock: that pass lends it
    FIELD(eng::Handle<eng::Object>, m_BuyGroup); // the same
    FIELD(eng::Handle<eng::Image>, m_BuyCurrencyImage);
    FIELD(eng::Handle<TextHandler>, m_BuyCostText);
    FIELD(eng::Handle<eng::Object>, m_TimeLimitedGroup); // the same, too: it is in an offer now
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget); // of that
    FIELD(eng::Handle<eng::Object>, m_NotifyGroup);
    FIELD(float, m_FadedAlpha) = 0.45f;

public:
    struct State {
        bool IsOwned, IsWorn, IsChosen, IsNew;
        eng::DateTime OfferEnd; // local time. The smallest: no offer has it now
        eng::AssetAddress PassSign; // empty: no pass lends it
    };
    void Show(ProfilePart part, const ItemSettingsID& item, ProfileLook look, const State& state);
    eng::Notice<const ItemSettingsID&> Clicked;

private:
    void created() override
    {
        m_PlainTones = m_Face->tones();
        m_Button->SetListener({this, &ProfileTileWidget::OnClicked});
    }
    void OnClicked() { Clicked.tell(m_Item); }

    ItemSettingsID m_Item;
    eng::Block::Tones m_PlainTones;
};

} // namespace Corvane
