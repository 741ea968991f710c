#pragma once

#include "settings/SettingsManager.h"

/// Settings with nothing but their defaults, for tests without a game. It belongs after the engine, which
/// loaded settings can't outlive.
struct DefaultSettings {
    DefaultSettings()
    {
        Corvane::SettingsManager::LoadSetting(0, Corvane::SettingsManager::Source::Defaults);
    }
    ~DefaultSettings() { Corvane::SettingsManager::Unload(); }
};
