#include "Pictures.h"
#include "cards/gems/GemSetting.h"
#include "engine/text/Texts.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "play/Player.h"

namespace Corvane {
namespace {

/// Somebody at the hub.
struct SeenPlayer : Player {
    explicit SeenPlayer(eng::Int2 size = {1080, 1920})
        : Player(Phone{.Size = size})
    {
        ComeTo("Hub");
    }
};

void DrawLevelUp(const std::filesystem::path& file)
{
    SeenPlayer player;
    const auto& items = *SettingsManager::Get<ItemSettingsCollection>();
    player.Service<IInventoryController>().ClaimReward({{items.ExperienceID, 60}});
    player.Tap("Options");
    player.ComeTo("Options");
    player.Tap("Close");
    player.ComeTo("LevelUp");
    player.TakePicture(file);
}

constexpr eng::Int2 Phone{1080, 1920}, SlimPhone{1080, 2520}, Tablet{1536, 1920};

/// The armoury of somebody who has won a lot; a few taps lead on from there.
void DrawArmoury(const std::filesystem::path& file, eng::Int2 size, const char* language,
    std::initializer_list<const char*> taps)
{
    SeenPlayer player(size);
    eng::Texts::current().setLanguage(language);
    const auto& items = *SettingsManager::Get<ItemSettingsCollection>();
    ItemList winnings{
        {items.HeadScrollID, 40}, {items.RingScrollID, 7}, {items.CoinID, 12000}, {items.ExperienceID, 3000}};
    for (const GemSettingId& kind : SettingsManager::Get<GemSettingCollection>()->GetAllSettingIds())
        for (size_t i = 0; i < 13; ++i)
            winnings.push_back({ItemSettingsID(kind.GetGuid()), 1, kind->m_RI[i * i / 36].RId});
    player.Service<IInventoryController>().ClaimReward(winnings);
    player.Tap("Armoury");
    player.ComeTo("Character");
    for (const char* button : taps) {
        player.Tap(button);
        player.Wait(0.6);
    }
    player.Wait(1); // the jeweller looks after his crystal once a second
    player.TakePicture(file);
}

void DrawGems(const std::filesystem::path& file)
{
    DrawArmoury(file, Phone, "en", {"Equip best"});
}
void DrawGemsSlim(const std::filesystem::path& file)
{
    DrawArmoury(file, SlimPhone, "de", {});
}
void DrawGemsTablet(const std::filesystem::path& file)
{
    DrawArmoury(file, Tablet, "de", {});
}
void DrawSets(const std::filesystem::path& file)
{
    DrawArmoury(file, Phone, "de", {"Set F"});
}
void DrawBag(const std::filesystem::path& file)
{
    DrawArmoury(file, Phone, "en", {"Inventory"});
}
void DrawOverview(const std::filesystem::path& file)
{
    DrawArmoury(file, Phone, "de", {"Equip best", "Effects"});
}
void DrawCharacters(const std::filesystem::path& file)
{
    DrawArmoury(file, Phone, "en", {"Characters", "Next"});
}
void DrawCharactersSlim(const std::filesystem::path& file)
{
    DrawArmoury(file, SlimPhone, "de", {"Characters", "Previous"});
}
void DrawGear(const std::filesystem::path& file)
{
    DrawArmoury(file, Phone, "en", {"Equip best", "Head", "Gem", "Upgrade"});
}
void DrawGearSlim(const std::filesystem::path& file)
{
    DrawArmoury(file, SlimPhone, "de", {"Head", "Gem"});
}
void DrawGearTablet(const std::filesystem::path& file)
{
    DrawArmoury(file, Tablet, "de", {"Head", "Gem"});
}
void DrawRefining(const std::filesystem::path& file)
{
    DrawArmoury(file, Phone, "de", {"Gem", "Refine"});
}
void DrawMelting(const std::filesystem::path& file)
{
    DrawArmoury(file, Phone, "en", {"Melt"});
}
void DrawMelted(const std::filesystem::path& file)
{
    DrawArmoury(file, Phone, "de", {"Melt", "Melt all"});
}
void DrawJeweler(const std::filesystem::path& file)
{
    DrawArmoury(file, Phone, "en", {"Jeweller", "Gem", "Add", "Gem", "Add", "Gem", "Add", "Gem"});
}
void DrawJewelerSlim(const std::filesystem::path& file)
{
    DrawArmoury(file, SlimPhone, "de", {"Jeweller"});
}
void DrawJewelerTablet(const std::filesystem::path& file)
{
    DrawArmoury(file, Tablet, "de", {"Jeweller", "Gem"});
}

const pictures::Register All{{"armoury-gems", DrawGems}, {"armoury-gems-slim", DrawGemsSlim},
    {"armoury-gems-tablet", DrawGemsTablet}, {"armoury-sets", DrawSets}, {"armoury-overview", DrawOverview},
    {"armoury-bag", DrawBag}, {"armoury-characters", DrawCharacters},
    {"armoury-characters-slim", DrawCharactersSlim}, {"armoury-gear", DrawGear},
    {"armoury-gear-slim", DrawGearSlim}, {"armoury-gear-tablet", DrawGearTablet},
    {"armoury-refining", DrawRefining}, {"armoury-melting", DrawMelting}, {"armoury-melted", DrawMelted},
    {"armoury-jeweler", DrawJeweler}, {"armoury-jeweler-slim", DrawJewelerSlim},
    {"armoury-jeweler-tablet", DrawJewelerTablet}, {"level-up", DrawLevelUp}};

} // namespace
} // namespace Corvane
