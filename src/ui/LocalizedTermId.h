#pragma once

#include "engine/data/Format.h"

#include <string>

namespace Corvane {

/// A text that players read: its key in the tables. A missing or broken translation is logged, never thrown.
class LocalizedTermId {
public:
    LocalizedTermId() = default;
    explicit LocalizedTermId(std::string_view term)
        : m_TermId(term)
    {
    }

    bool HasValidTermId() const; // whether there is a translation in the current language
    const std::string& GetTerm() const { return m_TermId; }
    std::string GetTranslation() const; // empty when there is none
    /// With "{0}" and its like filled; the raw translation when it doesn't fit.
    template <class... Values> std::string GetTranslationFormatted(const Values&... values) const
    {
        return Fill(std::array<eng::FormatValue, sizeof...(values)>{values...});
    }
    std::string Fill(std::span<const eng::FormatValue> values) const; // the same for any number of them

    const std::string& toText() const { return m_TermId; }
    void setText(std::string_view text) { m_TermId = text; }
    bool operator==(const LocalizedTermId&) const = default;

private:
    std::string m_TermId;
};

} // namespace Corvane
