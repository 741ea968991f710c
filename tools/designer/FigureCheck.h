#pragma once

#include "engine/data/Json.h"

#include <string>
#include <vector>

namespace Corvane {

/// Compares the figures in texts with the settings that they repeat. data/texts/figures.json says which: the
/// term, and for each figure "PATH: MEMBER". " + " and " - " join several; a stage counts as its number.
class FigureCheck {
public:
    FigureCheck(); // the settings must stand; without that file nothing is compared

    /// "tells no 30, as Awards/Achievements/Victories: Tiers[1].Goal has it".
    std::vector<std::string> MistakesIn(const std::string& term, const std::string& text) const;
    /// Of the file itself.
    const std::vector<std::string>& Mistakes() const { return m_Mistakes; }

private:
    struct Figure {
        int64_t Value;
        std::string Source;
    };

    std::map<std::string, std::vector<Figure>> m_Figures; // by term
    std::vector<std::string> m_Mistakes;
};

} // namespace Corvane
