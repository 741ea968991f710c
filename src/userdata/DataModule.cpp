#include "userdata/DataModule.h"

namespace Corvane {

void DataModule::Save(bool sendSaveToUser)
{
    m_Dirty = true;
    if (sendSaveToUser && m_UserSave)
        m_UserSave->Save(false);
}

bool DataModule::CheckModule(std::string_view module)
{
    if (Module.empty())
        Module = module;
    return Module == module;
}

} // namespace Corvane
