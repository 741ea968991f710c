#pragma once

#include "framework/Condition.h"
#include "settings/SettingsCollection.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

/// A condition with a name, so that screens, widgets and other conditions ask it by its id.
class ConditionWrapperSetting : public SettingObject {
    DESCRIBED(ConditionWrapperSetting, SettingObject)
public:
    FIELD(std::unique_ptr<Condition>, m_Condition);
    FIELD(bool, m_ReturnTrueOnNull) = true; // the answer without a condition
    FIELD(bool, m_SaveAsTrue) = false; // once true, it stays so until the program ends
};

/// One that screens explain to the player.
class LocalizedConditionWrapperSetting final : public ConditionWrapperSetting {
    DESCRIBED(LocalizedConditionWrapperSetting, ConditionWrapperSetting)
public:
    FIELD(LocalizedTermId, m_Term);
    FIELD(std::vector<int>, m_TermParams); // "{0}", "{1}" and so on

    std::string Translation() const;
};

using ConditionWrapperSettingId = SettingsID<ConditionWrapperSetting>;

class ConditionWrapperSettingCollection final : public SettingsCollection<ConditionWrapperSetting> {
    DESCRIBED(ConditionWrapperSettingCollection, SettingsCollection<ConditionWrapperSetting>)
};

} // namespace Corvane
