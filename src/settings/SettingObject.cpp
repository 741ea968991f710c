#include "settings/SettingObject.h"

namespace Corvane {

void SettingObject::SetPath(std::string_view path)
{
    m_Path = path;
    m_Name = path.substr(path.rfind('/') + 1);
}

std::string SettingObject::ToString() const
{
    return eng::className(*this) + " FileName: " + m_Name + " Guid: " + GetGuid().toText()
        + " Short: " + GetId();
}

} // namespace Corvane
