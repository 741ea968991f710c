#include "userdata/CommonData.h"

namespace Corvane {

void CommonData::NewSession()
{
    ++m_SessionCount;
    m_MatchCountInSession = 0;
    MarkAsDirty();
}

void CommonData::MatchFinished(bool playerWin)
{
    m_LastMatchWin = playerWin;
    ++m_MatchCount;
    ++m_MatchCountInSession;
    MarkAsDirty();
}

} // namespace Corvane
