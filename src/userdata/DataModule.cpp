#include "userdata/DataModule.h"

namespace Corvane {

void DataModule::Save()
{
    m_Dirty = true;
    if (m_UserSave)
        m_UserSave->Save();
}

bool DataModule::CheckModule(std::string_view module)
{
    if (Module.empty())
        Module = module;
    return Module == module;
}

} // namespace Corvane
