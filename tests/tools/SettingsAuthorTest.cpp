#include "TestGame.h"

#include "castle/campaign/CastleSetting.h"
#include "designer/GameData.h"
#include "designer/SettingsAuthor.h"
#include "designer/StageReport.h"
#include "engine/data/Json.h"
#include "settings/SettingsCheck.h"

#include <filesystem>

namespace Corvane {
namespace {

TEST(SettingsAuthor, NewFilesAreListedAndWhole)
{
    const TemporaryFolder folder;
    std::filesystem::copy("data", folder.Path(), std::filesystem::copy_options::recursive);
    {
        eng::DataFolder assets(folder.Path());
        const std::string before = assets.readText("settings/Items/Gems.json");
        EXPECT_EQ(LayOut(eng::Json::parse(before)), before) << "the rest of the parent must stay as it was";
        const std::string members = CreateSettings(assets, "Items/Gems/Made by a Test", "GemSetting");
        EXPECT_NE(members.find("\"m_UnlocksAfter\": 1,"), std::string::npos) << members;
        CreateSettings(assets, "Items/BonusAbilityCollection/Made by a Test",
            "BonusAbilityAttributes"); // one of several
        CreateSettings(
            assets, "Items/Player Icons/Made by a Test", "PlayerIconSetting"); // whose siblings share values
        EXPECT_THROW(CreateSettings(assets, "Items/Gems/Made by a Test", "GemSetting"), eng::Error);
        EXPECT_THROW(CreateSettings(assets, "Items/Gems/Another", "OpalSetting"), eng::Error);
        EXPECT_THROW(CreateSettings(assets, "Items/Gems/Ruby/Inside", "GemSetting"), eng::Error);
        EXPECT_FALSE(assets.exists("settings/Items/Gems/Ruby/Inside.json"));
    }
    eng::EngineOptions options;
    options.files.assetFolder = folder.Path();
    const eng::Engine engine(options);
    const std::vector<std::string> mistakes = LoadAndCheckSettings();
    EXPECT_EQ(mistakes.size(), 3u);
    for (const std::string& mistake : mistakes)
        EXPECT_TRUE(mistake.ends_with(": has no ItemName")) << "nobody could know that: " << mistake;
    const SettingsManager& root = SettingsManager::LoadSetting();
    EXPECT_EQ(ReferencesTo(root, "Items/Gems/Made by a Test"), std::vector<std::string>());
    EXPECT_EQ(ReferencesTo(root, "Gameplay/Castles/Castles/Main"),
        std::vector<std::string>{"Gameplay/Castles/Castles: MainCastleId"});
    SettingsManager::Unload();
    eng::DataFolder assets(folder.Path()); // whose parent names no class
    CreateSettings(assets, "MessageCenter/Letters/Made by a Test", "MessageSetting");
}

TEST(StageReport, TellsWhatPlayersMeet)
{
    const eng::Engine engine({});
    SettingsManager::LoadSetting();
    const CastleSetting& castle
        = *SettingsManager::Get<CastleSettingCollection>()->MainCastleId.GetSettings();
    const int lake = castle.GetStageNumber(Named<StageSettingId>("Gameplay/Castles/Stages/30 Raven Lake"));
    const std::string last = DescribeStage(castle, lake);
    for (const char* part : {"1 Winter King", "with a boss", "Health Bonus +", "cards after kills"})
        EXPECT_NE(last.find(part), std::string::npos) << part << " is missing in\n" << last;
    SettingsManager::Unload();
}

} // namespace
} // namespace Corvane
