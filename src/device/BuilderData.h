#pragma once

#include "engine/base/Maths.h"
#include "engine/types/Described.h"

#include <string>

namespace Corvane {

/// Which build of the game this is: data/BuilderData.json, and from which sources it was made, which the
/// build writes into a file of the same name in its folder.
struct BuilderData {
    DESCRIBED(BuilderData)
    FIELD(bool, m_HasVersionCodePrefix) = false;
    FIELD(int, m_VersionCodePrefix) = 0;
    FIELD(eng::Int4, m_Version) { 0 }; // major, minor, patch, build
    FIELD(std::string, m_Key);
    FIELD(std::string, m_Revision); // may be empty
    FIELD(bool, m_HasLocalChanges) = false; // of the sources or data since that revision

    static const BuilderData& GetInstance();

    std::string GetVersionText() const; // 1.2.3
    std::string GetFullVersionText(std::string_view separator = ".") const; // 1.2.3.45.abc
    int GetVersionCode() const; // grows with each build, as stores want it
    std::string DescribeSource() const; // 1.2.3 from abc with local changes
};

} // namespace Corvane
