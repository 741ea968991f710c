#include "Pictures.h"
#include "cards/BaseUnitSetting.h"
#include "designer/GameData.h"
#include "inventory/IInventoryController.h"
#include "play/Player.h"

namespace Corvane {
namespace {

ItemSettingsID Item(const char* path)
{
    return Named<ItemSettingsID>("Items/" + std::string(path));
}

/// The cards of somebody who has won some battles, drawn wherever their owner goes.
struct CardOwner : Player {
    CardOwner()
    {
        ComeTo("Hub");
        ItemList winnings{{Item("Currencies/Coins"), 2400}, {Item("Tokens/Lumberjack Token"), 1},
            {Item("Tokens/Spikes Token"), 1}, {Item("Tokens/Twin Cannon Token"), 1}};
        for (const char* substance :
            {"Metal Dust", "Fire Dust", "Light Dust", "Stardust", "Light Shard", "Metal Orb"})
            winnings.emplace_back(Item((std::string("Currencies/") + substance).c_str()), 13);
        for (const auto& [unit, pieces] :
            {std::pair("Mage", 7), {"Archer", 3}, {"Priest", 1}, {"Ballista", 12}})
            winnings.emplace_back(Item((std::string("Units/") + unit).c_str()), pieces);
        Service<IInventoryController>().ClaimReward(winnings);
        for (int joins = 0; joins < 3; ++joins) {
            ComeTo("CardUnlocked");
            Tap("Go on");
        }
        ComeTo("Hub");
        Tap("Cards");
        ComeTo("Cards");
    }
};

template <const auto& Buttons> void Draw(const std::filesystem::path& file)
{
    CardOwner player;
    for (const char* button : Buttons) {
        player.Tap(button);
        player.Wait(1);
    }
    player.TakePicture(file);
}

constexpr std::array<const char*, 0> Collection{};
constexpr std::array Traps{"Traps"};
constexpr std::array Trap{"Traps", "Spikes"};
constexpr std::array NewCard{"Mage", "Upgrade"};
constexpr std::array Unit{"Mage", "Upgrade", "Go on"};
constexpr std::array Commons{"Boosts"};
constexpr std::array Common{"Boosts", "War Song"};
constexpr std::array Boosts{"Priest", "All cards"};
constexpr std::array Tiers{"Priest", "All cards", "Loud Prayer"};
constexpr std::array DustLacks{"Priest", "All cards", "Loud Prayer", "Upgrade it", "Close", "Sunrise"};
constexpr std::array Chain{"Priest", "All cards", "In battle", "Wandering Light"};
constexpr std::array Fusion{"Priest", "All cards", "Dust", "One more"};
constexpr std::array Pack{"Buy pack", "Pay", "Reward"};
constexpr std::array Weapon{"Weapons", "Twin Cannon"};

const pictures::Moments All{{"collection", Draw<Collection>}, {"collection-all-boosts", Draw<Commons>},
    {"collection-all-boosts-one", Draw<Common>}, {"collection-traps", Draw<Traps>},
    {"collection-trap", Draw<Trap>}, {"collection-unit", Draw<Unit>}, {"collection-weapon", Draw<Weapon>},
    {"collection-pack", Draw<Pack>}, {"collection-boosts", Draw<Boosts>}, {"collection-tiers", Draw<Tiers>},
    {"collection-tiers-dust", Draw<DustLacks>}, {"collection-chain", Draw<Chain>},
    {"collection-fusion", Draw<Fusion>}, {"collection-new-card", Draw<NewCard>}};

} // namespace
} // namespace Corvane
