#include "cards/gems/CharacterItemWidget.h"

#include "cards/CharacterService.h"
#include "core/ui/ImageExtensions.h"

namespace Corvane {

void CharacterItemWidget::SetCharacter(
    const CharacterSettingId& character, const CharacterService& service, bool isSelected)
{
    m_Character = character;
    if (character->ItemRarity.IsValid())
        m_Frame->setHue(character->ItemRarity->Hue);
    eng::detach(LoadSprite(m_Image, character->ItemIcon()));
    m_SelectedGroup->setActive(isSelected);
    m_EquippedGroup->setActive(service.IsEquipped(character));
    m_LockedGroup->setActive(!service.IsOwned(character));
    m_NewGroup->setActive(service.IsNew(character) && !isSelected);
}

} // namespace Corvane
