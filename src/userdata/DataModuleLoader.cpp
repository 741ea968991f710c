#include "userdata/DataModuleLoader.h"

#include "core/ZipHelper.h"
#include "userdata/SavedForm.h"

namespace Corvane {

namespace {

bool HasForeignMembers(const eng::Json& saved, const DataModule& module)
{
    const eng::Type& type = eng::typeOf(module);
    return std::ranges::any_of(saved.members(), [&](const eng::Json::Member& member) {
        void* part = const_cast<void*>(dynamic_cast<const void*>(&module));
        return !type.find(member.name, part);
    });
}

} // namespace

DataModuleLoader::DataModuleLoader(std::string key, std::vector<const eng::Type*> versions)
    : m_Key(std::move(key))
    , m_Versions(std::move(versions))
{
}

void DataModuleLoader::Read(const eng::Json& entry)
{
    m_StoredVersion = static_cast<int>(entry["V"].asInteger());
    m_Packed = entry["D"].asText();
}

eng::Json DataModuleLoader::Write() const
{
    return eng::Json::object({{"V", m_StoredVersion}, {"D", m_Packed}});
}

std::unique_ptr<DataModule> DataModuleLoader::Make(int version) const
{
    if (version < 1 || version > static_cast<int>(m_Versions.size()))
        return nullptr;
    return eng::make<DataModule>(m_Versions[static_cast<size_t>(version - 1)]->name);
}

DataModule& DataModuleLoader::Load(IUserSave* userSave)
{
    int version = std::max(m_StoredVersion, 1);
    std::unique_ptr<DataModule> module = Make(version);
    if (!module)
        throw NewerSaveError(eng::ErrorKind::InvalidState,
            "Missing DataModule for version " + std::to_string(version) + " " + m_Key);
    m_Foreign = {};
    if (!m_Packed.empty()) {
        eng::Json saved = eng::Json::parse(ZipHelper::Decompress(m_Packed), m_Key);
        eng::fromJson(saved, *module, SavedForm(m_Key));
        if (version == static_cast<int>(m_Versions.size()) && HasForeignMembers(saved, *module))
            m_Foreign = std::move(saved);
    }
    while (auto next = Make(version + 1)) {
        auto* migration = dynamic_cast<IDataMigration*>(next.get());
        if (!migration)
            throw eng::Error(eng::ErrorKind::InvalidState,
                "DataModule is missing migration! Every 2nd+ DataModule has to have it! "
                    + eng::className(*next));
        try {
            migration->MigrateData(*module);
        } catch (...) {
            throw eng::Error(eng::ErrorKind::InvalidState,
                "Invalid migration flow: " + eng::className(*next) + " can't be made from "
                    + eng::className(*module),
                {std::current_exception()});
        }
        module = std::move(next);
        ++version;
    }
    module->m_UserSave = userSave;
    m_CurrentData = std::move(module);
    return *m_CurrentData;
}

bool DataModuleLoader::Pack(bool force)
{
    const auto version = static_cast<int>(m_Versions.size());
    // An old text under a new version would be read as a new one.
    if (!force && !m_CurrentData->m_Dirty && m_StoredVersion == version)
        return false;
    eng::Json saved = eng::toJson(*m_CurrentData, SavedForm());
    if (m_Foreign.isObject()) {
        for (auto& [name, value] : saved.members())
            m_Foreign[name] = std::move(value); // in its old place: what didn't change keeps its text
        saved = m_Foreign;
    }
    std::string packed = ZipHelper::Compress(saved.toText());
    const bool isClockwork = m_CurrentData->m_Dirty && !m_CurrentData->m_IsPlayed;
    m_HasNews |= packed != m_Packed && !isClockwork;
    m_Packed = std::move(packed);
    m_StoredVersion = version;
    m_CurrentData->m_Dirty = m_CurrentData->m_IsPlayed = false;
    return true;
}

} // namespace Corvane
