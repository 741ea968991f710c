/*
 * Declares the loader that turns screen settings into views and remembers their templates.
 */
#pragma once

#include "engine/assets/Asset.h"
#include "ui/screens/IScreenLoader.h"

#include <unordered_map>

namespace Corvane {

/// Makes screens from their templates.
class ScreenLoader final : public IScreenLoader {
public:
    eng::Task<ScreenView*> LoadScreen(ScreenSettingID id, eng::Handle<eng::Object> parent) override;
    void UnloadScreen(const ScreenSettingID& id) override;

private:
    // Holds one entry per id; loading the same id again replaces it.
    std::unordered_map<ScreenSettingID, eng::Asset<ScreenView>> m_Templates;
};

} // namespace Corvane
