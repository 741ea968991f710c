#pragma once

namespace Corvane {

/// Every kind of item belongs to one category, which selects its inventory. The numbers stand in saved games.
namespace ItemCategory {
inline constexpr int None = 0;
inline constexpr int Currency = 1; // scrolls and dropped currencies too
inline constexpr int Chest = 101;
inline constexpr int BonusAbility = 5420;
inline constexpr int Character = 202030;
inline constexpr int Unit = 602734;
inline constexpr int Gem = 3242526;
inline constexpr int Equipment = 5949525;
inline constexpr int Token = 94027434;
inline constexpr int VipPass = 49340232;
inline constexpr int VipToken = 992305247;
inline constexpr int PlayerIcon = 59259901;
inline constexpr int AvatarFrame = 59259902;
inline constexpr int NameFrame = 59259903;
inline constexpr int NameTextColor = 59259904;
} // namespace ItemCategory

} // namespace Corvane
