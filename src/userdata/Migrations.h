#pragma once

#include "settings/SettingsCollection.h"

namespace Corvane {

class ICrashService;
class IContext;
class UserDocument;

/// One step that brings saved players up to date. Steps with a number of 0 or more run once for each player,
/// in the order of their numbers; a new one needs a number above all others. Those below 0 run at every
/// start.
class MigrationModule : public SettingObject {
    DESCRIBED(MigrationModule, SettingObject)
public:
    virtual int ModuleNumber() const = 0;
    virtual void Migrate(IContext& context) const = 0;
};

class MigrationSettingCollection final : public SettingsCollection<MigrationModule> {
    DESCRIBED(MigrationSettingCollection, SettingsCollection<MigrationModule>)
};

/// Runs what is due. A step that fails is reported and tried again at the next start; those after it wait.
void MigrateDocument(UserDocument& document, IContext& context, ICrashService& crashService);

} // namespace Corvane
