#include "cloud/CloudApp.h"

#include "engine/data/DescribedJson.h"
#include "settings/LocalServices.h"

namespace Corvane {

CloudApp CloudApp::Load()
{
    CloudApp app;
    std::vector<eng::JsonProblem> problems; // what doesn't fit counts as missing
    if (const eng::Json json = ReadLocalService("Cloud"); json.isObject())
        eng::fromJson(json, app, {.problems = &problems});
    return app;
}

} // namespace Corvane
