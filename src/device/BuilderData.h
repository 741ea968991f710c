#pragma once

#include "engine/base/Maths.h"
#include "engine/types/Described.h"

#include <string>

namespace Corvane {

/// Which build of the game this is: data/BuilderData.json.
struct BuilderData {
    DESCRIBED(BuilderData)
    FIELD(bool, m_HasVersionCodePrefix) = false;
    FIELD(int, m_VersionCodePrefix) = 0;
    FIELD(eng::Int4, m_Version) { 0 }; // major, minor, patch, build
    FIELD(std::string, m_Key);
    FIELD(std::string, m_Revision); // may be empty

    static const BuilderData& GetInstance();

    std::string GetVersionText() const; // 1.2.3
    std::string GetFullVersionText(std::string_view separator = ".") const; // 1.2.3.45.abc
    int GetVersionCode() const; // grows with each build, as stores want it
};

} // namespace Corvane
