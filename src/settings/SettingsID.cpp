#include "settings/SettingsID.h"

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "settings/SettingsFiles.h"
#include "settings/SettingsManager.h"

namespace Corvane {

std::string SettingsIDBase::toText() const
{
    return IsEmpty() ? std::string() : m_Guid.toShortText();
}

void SettingsIDBase::setText(std::string_view text)
{
    constexpr size_t ShortLength = 22;
    if (text.size() == ShortLength && text.find('/') == std::string_view::npos) {
        m_Guid.setText(text);
        return;
    }
    m_Guid = text.empty() ? eng::Guid() : SettingsFiles::GuidOf(text);
}

std::string SettingsIDBase::ToString() const
{
    const SettingObject* settings = SettingsManager::Find(m_Guid);
    return settings ? settings->GetName() : "missing settings " + m_Guid.toText() + " (" + toText() + ")";
}

const eng::Guid& SettingsIDBase::GuidOf(const Locatable& setting)
{
    return dynamic_cast<const SettingObject&>(setting).GetGuid();
}

const SettingObject* SettingsIDBase::Find(const std::type_info& wanted, Report report) const
{
    if (IsEmpty()) {
        eng::logError("You are trying to get data from setting id with invalid settings Key!!! Setting:"
            + eng::className(wanted));
        return nullptr;
    }
    const SettingObject* settings = SettingsManager::Find(m_Guid);
    if (!settings && report == Report::Missing)
        eng::logError("Missing SettingsID " + m_Guid.toText() + " Setting:" + eng::className(wanted));
    return settings;
}

void SettingsIDBase::ReportWrongClass(const SettingObject& found, const std::type_info& wanted) const
{
    eng::logError(found.GetPath() + " is a " + eng::className(found) + ", but a " + eng::className(wanted)
        + " is wanted");
}

void ThrowMissingSettings(const SettingsIDBase& id, const std::type_info& wanted)
{
    throw eng::Error(eng::ErrorKind::InvalidState,
        (id.IsEmpty() ? "no " + eng::className(wanted) + " is set"
                      : id.ToString() + " is no " + eng::className(wanted)));
}

} // namespace Corvane
