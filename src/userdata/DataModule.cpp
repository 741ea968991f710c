#include "userdata/DataModule.h"

#include "core/Clockwork.h"

namespace Corvane {

void DataModule::MarkAsDirty()
{
    m_Dirty = true;
    m_IsPlayed |= !Clockwork::IsRunning();
}

void DataModule::Save()
{
    MarkAsDirty();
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
