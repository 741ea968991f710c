#include "userdata/SavedSlots.h"

namespace Corvane {

std::span<const SlotPlace> SavedSlots()
{
    static constexpr SlotPlace slots[] = {
        {"Common", 1},
        {"Inbox", 2},
        {"Profile", 3},
        {"CardUnit", 7},
        {"CharacterEquip", 8},
        {"RaidData", 9, true},
        {"StageData", 13},
        {"Statistics", 19, true},
        {"Bestiary", 20},
        {"Achievs", 21},
        {"Medals", 22},
        {"CurrencyInv", 4},
        {"ChestInv", 5},
        {"CardInv", 6},
        {"GemInv", 10},
        {"EqupInv", 11},
        {"CharacterInv", 18},
        {"TokenInv", 26},
        {"(BonusAbility)", 12}, // lasts for one run of the program
        {"PlayerIconInv", 14},
        {"AvatarFrameInv", 15},
        {"NameFrameInv", 16},
        {"NameTextColorInv", 17},
        {"DevNotif", 27, true},
        {"Notif", 28, true},
        {"SOData", 29},
        {"Shop", 30, true},
        {"Time", 31, true},
        {"Tutor", 32},
        {"Quest", 33},
        {"ResourceSystemUserData", 34},
        {"BattlePass", 35},
        {"DRP", 36},
        {"Eventery", 40},
        {"PurchRec", 37},
        {"Ads", 38},
        {"PBD", 39},
        {"WallData", 23},
        {"newsData", 24, true},
        {"NewNotification", 25, true},
        {"Leaderboards", 41, true},
        {"Leagues", 42},
        {"Arena", 43},
        {"VipPassInv", 44},
        {"VipData", 45},
        {"VipTokenInv", 46},
        {"TempleData", 47},
        {"DailyDeals", 48, true},
        {"DealShop", 49, true},
        {"UserSegmentation", 50, true},
        {"UniqueOfferUserData", 51},
        {"Run", 52},
    };
    return slots;
}

} // namespace Corvane
