#include "ui/conditions/ConditionWrapperSetting.h"

namespace Corvane {

std::string LocalizedConditionWrapperSetting::Translation() const
{
    return m_TermParams.empty()
        ? m_Term.GetTranslation()
        : m_Term.Fill(std::vector<eng::FormatValue>(m_TermParams.begin(), m_TermParams.end()));
}

} // namespace Corvane
