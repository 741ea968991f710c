#include "settings/LocalServices.h"

#include "engine/base/Log.h"
#include "engine/data/Files.h"

namespace Corvane {

eng::Json ReadLocalService(std::string_view name)
{
    const eng::DataFolder& files = eng::dataFiles();
    if (files.path().empty() || !files.exists(LocalServicesFile))
        return {};
    try {
        const eng::Json all = eng::Json::parse(files.readText(LocalServicesFile), LocalServicesFile);
        return all[name];
    } catch (const eng::Error&) { // its message may quote a key
        eng::logError(std::string(LocalServicesFile) + " can't be read: the game plays on without it");
        return {};
    }
}

} // namespace Corvane
