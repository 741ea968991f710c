#include "Pictures.h"
#include "cards/BaseUnitSetting.h"
#include "engine/text/Texts.h"
#include "inventory/IInventoryController.h"
#include "play/GameData.h"
#include "play/Player.h"

namespace Corvane {
namespace {

ItemSettingsID Item(const char* path)
{
    return Named<ItemSettingsID>("Items/" + std::string(path));
}

/// The cards of somebody who has won some battles, drawn wherever their owner goes.
struct CardOwner : Player {
    CardOwner(eng::Int2 size, const char* language)
        : Player(Phone{.Size = size})
    {
        ComeTo("Hub");
        eng::Texts::current().setLanguage(language);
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

struct English : CardOwner {
    English()
        : CardOwner({1080, 1920}, "en")
    {
    }
};
struct GermanSlim : CardOwner {
    GermanSlim()
        : CardOwner({1080, 2520}, "de")
    {
    }
};
struct GermanTablet : CardOwner {
    GermanTablet()
        : CardOwner({1536, 1920}, "de")
    {
    }
};

template <class Owner, const auto& Buttons> void Draw(const std::filesystem::path& file)
{
    Owner player;
    for (const char* button : Buttons) {
        player.Tap(button);
        player.Wait(1);
    }
    player.TakePicture(file);
}

constexpr std::array<const char*, 0> Collection{};
constexpr std::array Traps{"Traps"};
constexpr std::array NewCard{"Mage", "Upgrade"};
constexpr std::array GermanNewCard{"Mage", "Upgrade"};
constexpr std::array Unit{"Mage", "Upgrade", "Go on"};
constexpr std::array GermanUnit{"Mage", "Upgrade", "Go on"};
constexpr std::array Commons{"Boosts"};
constexpr std::array Boosts{"Priest", "All cards"};
constexpr std::array GermanBoosts{"Priest", "All cards"};
constexpr std::array Tiers{"Priest", "All cards", "Loud Prayer"};
constexpr std::array GermanTiers{"Priest", "All cards", "Lautes Gebet"};
constexpr std::array Chain{"Priest", "All cards", "Wandering Light", "Show chain"};
constexpr std::array GermanChain{"Priest", "All cards", "Wanderndes Licht", "Show chain"};
constexpr std::array Fusion{"Priest", "All cards", "Dust", "One more"};
constexpr std::array GermanFusion{"Priest", "All cards", "Dust", "One more"};
constexpr std::array Pack{"Buy pack", "Pay", "Reward"};
constexpr std::array Weapon{"Weapons", "Twin Cannon"};

const pictures::Register All{{"collection", Draw<English, Collection>},
    {"collection-slim", Draw<GermanSlim, Collection>}, {"collection-tablet", Draw<GermanTablet, Collection>},
    {"collection-all-boosts", Draw<English, Commons>}, {"collection-traps", Draw<English, Traps>},
    {"collection-unit", Draw<English, Unit>}, {"collection-unit-slim", Draw<GermanSlim, GermanUnit>},
    {"collection-unit-tablet", Draw<GermanTablet, GermanUnit>}, {"collection-weapon", Draw<English, Weapon>},
    {"collection-pack", Draw<English, Pack>}, {"collection-boosts", Draw<English, Boosts>},
    {"collection-boosts-slim", Draw<GermanSlim, GermanBoosts>},
    {"collection-boosts-tablet", Draw<GermanTablet, GermanBoosts>},
    {"collection-tiers", Draw<English, Tiers>}, {"collection-tiers-slim", Draw<GermanSlim, GermanTiers>},
    {"collection-tiers-tablet", Draw<GermanTablet, GermanTiers>}, {"collection-chain", Draw<English, Chain>},
    {"collection-chain-slim", Draw<GermanSlim, GermanChain>},
    {"collection-chain-tablet", Draw<GermanTablet, GermanChain>},
    {"collection-fusion", Draw<English, Fusion>}, {"collection-fusion-slim", Draw<GermanSlim, GermanFusion>},
    {"collection-fusion-tablet", Draw<GermanTablet, GermanFusion>},
    {"collection-new-card", Draw<English, NewCard>},
    {"collection-new-card-slim", Draw<GermanSlim, GermanNewCard>},
    {"collection-new-card-tablet", Draw<GermanTablet, GermanNewCard>}};

} // namespace
} // namespace Corvane
