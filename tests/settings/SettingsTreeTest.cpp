#include "engine/app/Engine.h"
#include "engine/base/Log.h"
#include "settings/SettingsCheck.h"
#include "settings/SettingsManager.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

TEST(SettingsTree, OfTheGameHasNoMistakes)
{
    const eng::Engine engine({});
    std::string reported;
    const auto before = eng::setLogListener([&](eng::LogLevel level, const std::string& text) {
        if (level != eng::LogLevel::Info)
            reported += text + "\n";
    });
    for (const std::string& problem : CheckSettings(SettingsManager::LoadSetting()))
        reported += problem + "\n";
    SettingsManager::Unload();
    eng::setLogListener(before);
    EXPECT_EQ(reported, "");
}

} // namespace
} // namespace Corvane
