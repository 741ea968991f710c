#include "ui/conditions/ConditionWrapperSetting.h"

namespace Corvane {

std::string LocalizedConditionWrapperSetting::Translation() const
{
    const auto at = [this](size_t i) { return i < m_TermParams.size() ? m_TermParams[i] : 0; };
    return m_TermParams.empty() ? m_Term.GetTranslation()
                                : m_Term.GetTranslationFormatted(at(0), at(1), at(2));
}

} // namespace Corvane
