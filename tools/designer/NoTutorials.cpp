/*
 * Hangs a function on SettingsManager::BeforeInitialize that clears CmdEnabled in tutorial
 * settings and leaves others alone; the destructor takes the same function off again.
 */
#include "designer/NoTutorials.h"

#include "settings/SettingsManager.h"
#include "tutorial/TutorialSetting.h"

namespace Corvane {

namespace {

void SwitchOff(SettingObject& settings)
{
    if (auto* tutorial = dynamic_cast<TutorialSetting*>(&settings))
        tutorial->CmdEnabled = false;
}

} // namespace

NoTutorials::NoTutorials()
{
    SettingsManager::BeforeInitialize().add(&SwitchOff);
}

NoTutorials::~NoTutorials()
{
    SettingsManager::BeforeInitialize().remove(&SwitchOff);
}

} // namespace Corvane
