#pragma once

#include "engine/data/Json.h"
#include "engine/objects/Handle.h"

#include <map>
#include <string>

namespace Corvane {

/// Compares each saved game with the one before. The power may fail between any two: what was paid in one and
/// comes with the next would be lost.
class Ledger {
public:
    explicit Ledger(const std::string& folder) // where the game saves
        : m_File(folder + "/UserDataV2.json")
    {
    }
    const eng::LifeMark& lifeMark() const { return m_Life; }
    /// What is wrong with the save since the last look; empty when all is well.
    std::string Look();
    /// The next change of the gems may bring none for those it takes.
    void OnGemsGambled() { m_AreGemsGambled = true; }

private:
    struct Module {
        std::string Packed;
        eng::Json Content;
    };

    const std::string m_File;
    std::string m_Text; // at the last look
    std::map<std::string, Module> m_Modules; // by their keys
    bool m_AreGemsGambled = false; // since they last changed
    eng::LifeMark m_Life;
};

} // namespace Corvane
