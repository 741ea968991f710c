#pragma once

#include "abilities/attributes/AttributeProvider.h"
#include "abilities/attributes/IAttributeSource.h"
#include "cards/CharacterSetting.h"
#include "cards/ICharacterService.h"
#include "core/Lifecycle.h"
#include "framework/UsesContext.h"
#include "inventory/Wardrobe.h"

namespace Corvane {

class CharacterInventoryItem;

/// The characters that the player can be: who is owned, who is chosen in each set, and what that adds to the
/// player's side. A character who is taken away is replaced by another one.
class CharacterService final : public ICharacterService,
                               public IInitializeWithContext,
                               public IStarteableWithContext,
                               public IAttributeSource,
                               public UsesContext {
public:
    void Initialize(IContext& context) override;
    void OnStart(IContext& context) override;

    CharacterSettingId GetEquippedCharacter() const override;
    void EquipCharacter(const CharacterSettingId& character); // who asks checks that the player owns it
    bool IsEquipped(const CharacterSettingId& character) const { return GetEquippedCharacter() == character; }
    bool IsOwned(const CharacterSettingId& character) const { return m_Wardrobe.Owns(character); }
    bool IsNew(const CharacterSettingId& character) const { return m_Wardrobe.IsNew(character); }
    void SetSeen(const CharacterSettingId& character) { m_Wardrobe.SetNew(character, false); }

    std::vector<CharacterSettingId> GetAllCharacters() const; // as they are shown
    // Among those that aren't locked, round and round.
    CharacterSettingId GetNextCharacter(const CharacterSettingId& of) const { return GetNeighbour(of, 1); }
    CharacterSettingId GetPreviousCharacter(const CharacterSettingId& of) const
    {
        return GetNeighbour(of, -1);
    }
    eng::Task<> ShowCharacter(CharacterSettingId character); // in place of the top screen

    /// What the player's side would have more of, or less, with that character in place of the chosen one.
    AttributeProvider GetChange(const CharacterSettingId& character) const;

private:
    void AddAttributes(IRegisterGroupAttributes& player) const override;
    void OpenWardrobe(IContext& context);
    void OnGained(const CharacterSettingId& character);
    void OnLost(const CharacterSettingId& character);
    void GivePremiumIcon(const CharacterSetting& character);
    void TellGain(const CharacterSetting& character) const;
    void ReplaceLostCharacters();
    const CharacterInventoryItem* FindItem(const CharacterSettingId& character) const;
    CharacterSettingId GetNeighbour(const CharacterSettingId& of, int steps) const;

    Wardrobe<CharacterSettingId> m_Wardrobe;
};

} // namespace Corvane
