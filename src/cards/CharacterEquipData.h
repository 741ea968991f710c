#pragma once

#include "cards/EquipmentSetting.h"
#include "userdata/DataModule.h"

#include <array>
#include <functional>

namespace Corvane {

/// The gems in one piece of gear, by their items' ids; -1 in an empty socket.
struct EquipmentSlot {
    DESCRIBED(EquipmentSlot)
    FIELD(eng::Int4, slotsA) { -1 };
    FIELD(int, slotsB) = -1;
    FIELD(int, slotsC) = -1; // the extra socket, which players buy

    static constexpr size_t Sockets = 5, WithExtraSocket = 6;
    std::array<int, WithExtraSocket> GetGems() const
    {
        return {slotsA.x, slotsA.y, slotsA.z, slotsA.w, slotsB, slotsC};
    }
    /// Puts one gem in the place of the first other one; -1 is an empty socket. False when that isn't there.
    bool Replace(int oldUid, int newUid);
};

/// Items' ids, or -1. Saved games hold them as a vector.
struct EquippedCharacter {
    DESCRIBED(EquippedCharacter)
    FIELD(int, Character, eng::storedAs("x")) = -1;
    FIELD(int, Weapon, eng::storedAs("y")) = -1;
};

/// One way to be equipped; players switch between six.
struct EquipmentSet {
    DESCRIBED(EquipmentSet)
    FIELD(EquipmentSlot, Head);
    FIELD(EquipmentSlot, Chest);
    FIELD(EquipmentSlot, Boots);
    FIELD(EquipmentSlot, Neck);
    FIELD(EquipmentSlot, Gloves);
    FIELD(EquipmentSlot, Ring);
    FIELD(EquippedCharacter, Equipped, eng::storedAs("EChar"));

    EquipmentSlot& GetEquipmentSlot(EquipmentSlotType slot);
    const EquipmentSlot& GetEquipmentSlot(EquipmentSlotType slot) const
    {
        return const_cast<EquipmentSet*>(this)->GetEquipmentSlot(slot);
    }
    bool IsGemEquipped(int uid) const;
};

/// Who the player is, with which weapon and which gems. Nothing here says that an item still exists.
class CharacterEquipData final : public DataModule {
    DESCRIBED(CharacterEquipData, DataModule)
    FIELD(EquipmentSetType, SelectedSet) = EquipmentSetType::SetA;
    FIELD(EquipmentSet, SetA);
    FIELD(EquipmentSet, SetB);
    FIELD(EquipmentSet, SetC);
    FIELD(EquipmentSet, SetD);
    FIELD(EquipmentSet, SetE);
    FIELD(EquipmentSet, SetF);

public:
    static constexpr size_t SetCount = 6;
    SavedSlot Slot() const override { return {"CharacterEquip", 1}; }

    EquipmentSetType GetSelectedSetType() const { return SelectedSet; }
    void SelectSet(EquipmentSetType type);
    const EquipmentSet& GetSet(EquipmentSetType type) const
    {
        return const_cast<CharacterEquipData*>(this)->Set(type);
    }
    const EquipmentSet& GetSelectedSet() const { return GetSet(SelectedSet); }

    int GetEquippedWeapon() const { return GetSelectedSet().Equipped.Weapon; }
    void SetEquippedWeapon(int uid); // in the selected set
    void InitWeaponEquip(int uid); // in those sets that have none

    int GetEquippedCharacter() const { return GetSelectedSet().Equipped.Character; }
    void SetEquippedCharacter(int uid); // in the selected set
    void InitCharacterEquip(int uid); // in all sets
    /// False when no set had the old one.
    bool ReplaceEquippedCharacterInAllSets(int oldUid, int newUid);
    std::vector<int> GetAllEquippedCharacters() const; // each once

    /// In the selected set, in place of another gem or of none (-1). False when that isn't there.
    bool ReplaceGem(EquipmentSlotType slot, int oldUid, int newUid);
    void ClearSetGems(EquipmentSetType type);
    void KeepGems(const std::function<bool(int uid)>& exists); // and empties the other sockets, in all sets
    std::vector<EquipmentSetType> GetGemEquippedSets(int uid) const;
    bool IsGemEquippedInAnySet(int uid) const { return !GetGemEquippedSets(uid).empty(); }

private:
    void afterReading(); // a damaged save may select a set that there isn't
    EquipmentSet& Set(EquipmentSetType type);
    std::array<EquipmentSet*, SetCount> Sets() { return {&SetA, &SetB, &SetC, &SetD, &SetE, &SetF}; }
};

} // namespace Corvane
