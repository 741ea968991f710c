#include "cards/CharacterEquipData.h"

#include <algorithm>

namespace Corvane {

namespace {

constexpr int None = -1;

} // namespace

bool EquipmentSlot::Replace(int oldUid, int newUid)
{
    for (int* socket : {&slotsA.x, &slotsA.y, &slotsA.z, &slotsA.w, &slotsB, &slotsC})
        if (*socket == oldUid) {
            *socket = newUid;
            return true;
        }
    return false;
}

EquipmentSlot& EquipmentSet::GetEquipmentSlot(EquipmentSlotType slot)
{
    const std::array slots{&Head, &Chest, &Boots, &Neck, &Gloves, &Ring};
    return *slots.at(static_cast<size_t>(slot));
}

bool EquipmentSet::IsGemEquipped(int uid) const
{
    return std::ranges::any_of(std::array{&Head, &Chest, &Boots, &Neck, &Gloves, &Ring},
        [uid](const EquipmentSlot* slot) { return std::ranges::count(slot->GetGems(), uid) > 0; });
}

void CharacterEquipData::afterReading()
{
    if (static_cast<size_t>(SelectedSet) >= SetCount)
        SelectedSet = EquipmentSetType::SetA;
}

EquipmentSet& CharacterEquipData::Set(EquipmentSetType type)
{
    return *Sets().at(static_cast<size_t>(type));
}

void CharacterEquipData::SelectSet(EquipmentSetType type)
{
    SelectedSet = type;
    MarkAsDirty();
}

void CharacterEquipData::SetEquippedWeapon(int uid)
{
    Set(SelectedSet).Equipped.Weapon = uid;
    MarkAsDirty();
}

void CharacterEquipData::InitWeaponEquip(int uid)
{
    for (EquipmentSet* set : Sets())
        if (set->Equipped.Weapon == None) {
            set->Equipped.Weapon = uid;
            MarkAsDirty();
        }
}

void CharacterEquipData::SetEquippedCharacter(int uid)
{
    Set(SelectedSet).Equipped.Character = uid;
    MarkAsDirty();
}

void CharacterEquipData::InitCharacterEquip(int uid)
{
    for (EquipmentSet* set : Sets())
        set->Equipped.Character = uid;
    MarkAsDirty();
}

bool CharacterEquipData::ReplaceEquippedCharacterInAllSets(int oldUid, int newUid)
{
    bool changed = false;
    for (EquipmentSet* set : Sets())
        if (set->Equipped.Character == oldUid) {
            set->Equipped.Character = newUid;
            changed = true;
        }
    if (changed)
        MarkAsDirty();
    return changed;
}

std::vector<int> CharacterEquipData::GetAllEquippedCharacters() const
{
    std::vector<int> uids;
    for (const EquipmentSet* set : const_cast<CharacterEquipData*>(this)->Sets())
        if (set->Equipped.Character != None && std::ranges::count(uids, set->Equipped.Character) == 0)
            uids.push_back(set->Equipped.Character);
    return uids;
}

bool CharacterEquipData::ReplaceGem(EquipmentSlotType slot, int oldUid, int newUid)
{
    if (!Set(SelectedSet).GetEquipmentSlot(slot).Replace(oldUid, newUid))
        return false;
    MarkAsDirty();
    return true;
}

void CharacterEquipData::ClearSetGems(EquipmentSetType type)
{
    for (const EquipmentSlotType slot : AllEquipmentSlots)
        Set(type).GetEquipmentSlot(slot) = {};
    MarkAsDirty();
}

void CharacterEquipData::KeepGems(const std::function<bool(int)>& exists)
{
    for (EquipmentSet* set : Sets())
        for (const EquipmentSlotType slot : AllEquipmentSlots)
            for (const int uid : set->GetEquipmentSlot(slot).GetGems())
                if (uid != None && !exists(uid)) {
                    set->GetEquipmentSlot(slot).Replace(uid, None);
                    MarkAsDirty();
                }
}

std::vector<EquipmentSetType> CharacterEquipData::GetGemEquippedSets(int uid) const
{
    std::vector<EquipmentSetType> sets;
    for (size_t i = 0; uid != None && i < SetCount; ++i)
        if (const auto type = static_cast<EquipmentSetType>(i); GetSet(type).IsGemEquipped(uid))
            sets.push_back(type);
    return sets;
}

} // namespace Corvane
