/*
 * Checks both ways in which old saves are brought up to date: a module that replaces its older
 * class, and numbered steps that run over the whole document. The first test reads an old module,
 * saves it in the new form and reads it again. The second writes its own settings files, since the
 * steps are found through the settings, and runs them with and without a failing one.
 */
#include "Reports.h"
#include "TestGame.h"

#include "core/ICrashService.h"
#include "core/ZipHelper.h"
#include "framework/RegisterService.h"
#include "userdata/Migrations.h"
#include "userdata/UserDocument.h"

#include <filesystem>
#include <fstream>

namespace Corvane {

/// A module of the tests that was changed once: it counted coins in purses of ten.
class PurseData final : public DataModule {
    DESCRIBED(PurseData, DataModule)
public:
    FIELD(int, Purses) = 0;
    SavedSlot Slot() const override { return {"TestPurse", 1}; }
};

// Shares the slot name with PurseData, and the higher version tells the two apart. Once it has
// migrated, the old class is no longer found in the document.
class PurseDataV2 final : public MigratingDataModule<PurseData> {
    DESCRIBED(PurseDataV2, MigratingDataModule<PurseData>)
public:
    FIELD(int, Coins) = 0;
    SavedSlot Slot() const override { return {"TestPurse", 2}; }

private:
    void Migrate(PurseData& old) override { Coins = old.Purses * 10; }
};

/// Writes its number into a text; one of them fails when told so.
class NotingMigration final : public MigrationModule {
    DESCRIBED(NotingMigration, MigrationModule)
public:
    FIELD(int, Number) = 0;
    // Static, because the settings manager makes the steps and the test holds none of them.
    static inline std::string Notes;
    static inline int Failing = 0;

    int ModuleNumber() const override { return Number; }
    void Migrate(IContext&) const override
    {
        // Throws before it notes anything, so a failed step leaves no number in the text.
        if (Number == Failing)
            throw std::runtime_error("this step fails");
        Notes += std::to_string(Number) + " ";
    }
};

namespace {

TEST(UserDocument, BringsOldModulesUpToDateAndSavesThemSo)
{
    UserDocument document;
    document.Read(R"({"m_Ver": 3, "TestPurse": {"V": 1, "D": ")"
        + ZipHelper::Compress(R"({"Module": "me", "Purses": 4})") + "\"}}");
    document.Load(nullptr);
    EXPECT_EQ(document.GetLocator().Require<PurseDataV2>()->Coins, 40);
    EXPECT_EQ(document.GetLocator().Get<PurseData>(), nullptr);
    // The migrated module counts as changed although nobody has touched it; otherwise the old form
    // would stay in the save.
    EXPECT_TRUE(document.Pack(false));

    UserDocument next;
    next.Read(document.Write());
    next.Load(nullptr);
    EXPECT_EQ(next.GetLocator().Require<PurseDataV2>()->Coins, 40);
    EXPECT_FALSE(next.Pack(false)) << "nothing has changed since";
}

TEST(Migrations, RunInTheirOrderAndStopAtAFailure)
{
    const TemporaryFolder assets;
    std::filesystem::create_directories(assets.Path() + "/settings/Migrations");
    const auto write = [&](const std::string& file, const std::string& text) {
        std::ofstream(assets.Path() + "/settings/" + file + ".json") << text;
    };
    write("SettingsManager",
        R"({"$type": "SettingsManager", "ID": "aaaaaaaaaaaaaaaaaaaaaA", "K": [{"N": "Migrations"}]})");
    // Listed out of order on purpose: the steps must go by their numbers, not by their places
    // here.
    write("Migrations", R"({"$type": "MigrationSettingCollection", "ID": "bbbbbbbbbbbbbbbbbbbbbA",
        "K": [{"N": "5"}, {"N": "-1"}, {"N": "1"}, {"N": "3"}]})");
    for (const char* number : {"5", "-1", "1", "3"})
        write("Migrations/" + std::string(number),
            R"({"$type": "NotingMigration", "ID": ")" + eng::Guid::random().toShortText() + R"(", "Number": )"
                + number + "}");

    eng::EngineOptions options;
    options.files.assetFolder = assets.Path();
    const eng::Engine engine(options);
    const Reports reports;
    SettingsManager::LoadSetting();
    Context context;
    context.SetSettings(&SettingsManager::Locator());
    const auto crashes = AllServiceMakers().at("CrashReports")();
    UserDocument document;
    const auto run = [&](int failing) {
        NotingMigration::Notes.clear();
        NotingMigration::Failing = failing;
        MigrateDocument(document, context, dynamic_cast<ICrashService&>(*crashes));
        return NotingMigration::Notes;
    };
    // Step 1 runs, 3 fails and 5 isn't tried, but -1 still has its turn. The next run goes on with
    // 3 and 5, and after that just the negative one is left, which runs each time.
    EXPECT_EQ(run(3), "1 -1 ") << "the later ones wait for the broken one";
    EXPECT_EQ(run(0), "3 5 -1 ") << "and none runs twice";
    EXPECT_EQ(run(0), "-1 ");
    // Not the number of the last step, which is 5: among 1, 3 and 5, counted from zero, it stands
    // at 2.
    EXPECT_EQ(document.LastMigration, 2);
    EXPECT_TRUE(reports.tell("this step fails"));
    // The settings are shared by the whole process and would otherwise still be there for the next
    // test.
    SettingsManager::Unload();
}

} // namespace
} // namespace Corvane
