/*
 * Looks up a term's translation and fills in its values, falling back to the raw translation when
 * the format doesn't fit.
 */
#include "ui/LocalizedTermId.h"

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/text/PlayerFormat.h"
#include "engine/text/Texts.h"

namespace Corvane {

bool LocalizedTermId::HasValidTermId() const
{
    return !m_TermId.empty() && eng::Texts::current().has(m_TermId);
}

std::string LocalizedTermId::GetTranslation() const
{
    return m_TermId.empty() ? std::string() : eng::translate(m_TermId);
}

std::string LocalizedTermId::Fill(std::span<const eng::FormatValue> values) const
{
    const std::string translation = GetTranslation();
    // An empty term is logged here too, as GetTranslation answers it with an empty text;
    // formatting goes on regardless.
    if (translation.empty())
        eng::logError("Missing Text TermId: " + m_TermId);
    try {
        return eng::formatValues(eng::playerFormat(), translation, values);
    } catch (const eng::Error& error) {
        eng::logError("Wrong Term format for term ID: " + m_TermId + "\n" + error.what());
        return translation;
    }
}

} // namespace Corvane
