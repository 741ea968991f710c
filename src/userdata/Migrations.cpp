#include "userdata/Migrations.h"

#include "core/ICrashService.h"
#include "engine/base/Log.h"
#include "framework/IContext.h"
#include "settings/CheckedClass.h"
#include "userdata/UserDocument.h"

#include <algorithm>

namespace Corvane {

namespace {

/// A save keeps how many steps it has had, not which ones.
const CheckedClass<MigrationSettingCollection> Checked([](const MigrationSettingCollection& steps) {
    Mistakes mistakes;
    const MigrationModule* last = nullptr;
    for (size_t i = 0; i < steps.GetChildCount(); ++i) {
        if (steps[i].ModuleNumber() < 0)
            continue;
        if (last && steps[i].ModuleNumber() <= last->ModuleNumber())
            mistakes.push_back("has " + steps[i].GetName() + " with the number "
                + std::to_string(steps[i].ModuleNumber()) + " behind " + last->GetName()
                + ": old players never get it. Make it a NewItemsOfUpdate with a Number above "
                + std::to_string(last->ModuleNumber()));
        else
            last = &steps[i];
    }
    return mistakes;
});

/// False when the step failed.
bool Run(const MigrationModule& module, IContext& context, ICrashService& crashService)
{
    try {
        module.Migrate(context);
        eng::logInfo("Migration of module " + eng::className(module) + " is done.");
        return true;
    } catch (...) {
        crashService.LogException(std::current_exception(), "Migration of module " + eng::className(module));
        return false;
    }
}

} // namespace

void MigrateDocument(UserDocument& document, IContext& context, ICrashService& crashService)
{
    const auto* migrations = context.Settings().Get<MigrationSettingCollection>();
    if (!migrations)
        return;
    std::vector<const MigrationModule*> once, always;
    for (size_t i = 0; i < migrations->GetChildCount(); ++i) {
        const MigrationModule& module = (*migrations)[i];
        (module.ModuleNumber() < 0 ? always : once).push_back(&module);
    }
    std::sort(once.begin(), once.end(),
        [](const auto* a, const auto* b) { return a->ModuleNumber() < b->ModuleNumber(); });
    // Recorded after each step, so that none runs twice.
    for (auto next = static_cast<size_t>(document.LastMigration + 1); next < once.size(); ++next) {
        if (!Run(*once[next], context, crashService))
            break;
        document.LastMigration = static_cast<int>(next);
    }
    for (const MigrationModule* module : always)
        Run(*module, context, crashService);
}

} // namespace Corvane
