#include "play/DamagedSaves.h"

#include "core/ZipHelper.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettings.h"
#include "inventory/ItemSettingsCollection.h"
#include "minigames/core/MiniGamesService.h"
#include "play/Player.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/IUser.h"

#include <fstream>
#include <iostream>
#include <random>

namespace Corvane {
namespace {

constexpr const char* File = "/UserDataV2.json";

/// Damages one value somewhere in a saved module, or the text of the whole file.
class Damage {
public:
    explicit Damage(uint32_t seed)
        : m_Random(seed)
    {
    }

    std::string Of(const std::string& whole)
    {
        if (Any(4) == 0)
            return OfText(whole);
        eng::Json document = eng::Json::parse(whole);
        for (int tries = 0; tries < 20; ++tries) {
            eng::Json& entry = document.members()[Any(document.size())].value;
            if (!entry.isObject() || !entry.find("D") || entry["D"].asText().empty())
                continue;
            eng::Json module = eng::Json::parse(ZipHelper::Decompress(entry["D"].asText()));
            Change(module, 0);
            entry["D"] = ZipHelper::Compress(module.toText());
            if (Any(3) != 0)
                break;
        }
        return document.toText();
    }

private:
    size_t Any(size_t count) { return std::uniform_int_distribution<size_t>(0, count - 1)(m_Random); }

    std::string OfText(std::string text)
    {
        if (Any(2) == 0)
            return text.substr(0, Any(text.size()));
        text[Any(text.size())] ^= static_cast<char>(1 << Any(8));
        return text;
    }

    void Change(eng::Json& value, int depth)
    {
        const bool isFilled = value.size() > 0;
        if (isFilled && (depth == 0 || Any(5) != 0)) {
            if (value.isList())
                return Change(value.items()[Any(value.size())], depth + 1);
            return Change(value.members()[Any(value.size())].value, depth + 1);
        }
        if (isFilled && value.isList() && Any(2) == 0) {
            value.add(value.at(Any(value.size()))); // twice
            return;
        }
        const eng::Json others[] = {nullptr, -1, 0, INT32_MAX, INT32_MIN, 2'000'000'000'000, 1e300, "", "x",
            true, eng::Json::list({nullptr}), eng::Json::object({{"x", 1}})};
        value = others[Any(std::size(others))];
    }

    std::mt19937 m_Random;
};

void GiveAll(IInventoryController& inventory, const SettingObject& settings)
{
    if (const auto* item = dynamic_cast<const ItemSettings*>(&settings))
        inventory.ClaimReward({{ItemSettingsID(*item), 3}});
    if (const auto* collection = dynamic_cast<const BaseSettingsCollection*>(&settings))
        for (size_t i = 0; i < collection->GetChildCount(); ++i)
            GiveAll(inventory, collection->GetChild(i));
}

/// Somebody who owns some of everything.
std::string SavedGame(Player& player)
{
    GiveAll(player.Service<IInventoryController>(), *SettingsManager::Get<ItemSettingsCollection>());
    player.Service<MiniGamesService>().ConvertLeftovers(); // of games that aren't open: they'd be told first
    player.Wait(1);
    player.CloseGame();
    return eng::Folder(player.Folder.Path()).readText("UserDataV2.json");
}

/// Past the chests that he owns, and whatever they bring: that comes first.
void ComeToTheHub(Player& player)
{
    constexpr std::string_view News[] = {"LevelUp", "Goods", "Treasure", "Info", "Letter"};
    auto& sceneries = player.Service<ISceneryService>();
    player.WaitUntil(
        [&] {
            if (player.Scenery() == "Reward" && player.Sees("Go on"))
                player.Tap(eng::Vec2(30, 960)); // beside the slots, however many there are
            else if (std::ranges::count(News, player.Scenery()) > 0 && sceneries.IsTopSceneryReady())
                eng::detach(sceneries.CloseTopScenery());
            return player.Scenery() == "Hub" && sceneries.IsTopSceneryReady();
        },
        "the hub");
}

} // namespace

void StartWithDamagedSaves(int count, uint32_t firstSeed)
{
    Player player;
    const std::string whole = SavedGame(player);
    player.OpenGame(); // the next starts can go back to this one
    ComeToTheHub(player);
    player.CloseGame();
    for (int i = 0; i < count; ++i) {
        const uint32_t seed = firstSeed + static_cast<uint32_t>(i);
        SCOPED_TRACE("Only this one: ./test long DamagedSaves seed=" + std::to_string(seed) + " tries=1");
        std::cerr << "damaged save " << seed << "\n"; // the last word of a crash
        std::ofstream(player.Folder.Path() + File) << Damage(seed).Of(whole);
        player.OpenGame();
        EXPECT_NE(player.Service<IUser>().GetLocalSaveFate(), LocalSaveFate::Lost);
        ComeToTheHub(player);
        player.Wait(1);
        player.CloseGame();
    }
}

} // namespace Corvane
