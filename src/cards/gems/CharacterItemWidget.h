#pragma once

#include "cards/CharacterSetting.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

class CharacterService;

/// One of the characters in a row, with marks for who leads, who isn't there yet and who is new.
class CharacterItemWidget final : public ScreenWidget {
    DESCRIBED(CharacterItemWidget, ScreenWidget)
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Block>, m_Frame); // in the colour of the rarity
    FIELD(eng::Handle<eng::Image>, m_Image);
    FIELD(eng::Handle<eng::Object>, m_SelectedGroup);
    FIELD(eng::Handle<eng::Object>, m_EquippedGroup);
    FIELD(eng::Handle<eng::Object>, m_LockedGroup);
    FIELD(eng::Handle<eng::Object>, m_NewGroup);

public:
    void SetCharacter(const CharacterSettingId& character, const CharacterService& service, bool isSelected);
    eng::Notice<const CharacterSettingId&> Clicked;

private:
    void created() override { m_Button->SetListener({this, &CharacterItemWidget::OnClicked}); }
    void OnClicked() { Clicked.tell(CharacterSettingId(m_Character)); } // a copy: the answer may change it

    CharacterSettingId m_Character;
};

} // namespace Corvane
