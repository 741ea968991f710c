#pragma once

#include "settings/SettingObject.h"

namespace Corvane {

class AgeAssuranceSettings final : public SettingObject, public ILocatorSettings {
    DESCRIBED(AgeAssuranceSettings, SettingObject)
public:
    FIELD(std::vector<int>, m_DefaultAgeGates) = { 13, 16, 18 };
    FIELD(int, m_SimulatedAge) = -1; // what this platform knows; -1: nothing
};

} // namespace Corvane
