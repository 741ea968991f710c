#pragma once

#include "engine/objects/Callback.h"
#include "framework/DependencyLocator.h"
#include "settings/BaseSettingsCollection.h"

namespace Corvane {

/// The root of the settings tree. It is loaded once, after the services have initialised and before any
/// starts.
class SettingsManager final : public SettingsContainer {
    DESCRIBED(SettingsManager, SettingsContainer)
public:
    enum class Source {
        Files,
        Defaults, // whatever services look for, as its class makes it: for tests, which set what they need
    };

    /// Loads the whole tree for a settings group; a second call answers the loaded one. Throws when an object
    /// is missing that the game can't do without.
    static SettingsManager& LoadSetting(uint32_t settingsGroup = 0, Source source = Source::Files);
    static void Unload();
    static bool IsReady();

    /// The first settings object of that class. None, with an error in the log, before the tree is loaded.
    template <class T> static const T* Get() { return RequireLoaded() ? Locator().Get<T>() : nullptr; }
    static DependencyLocator& Locator();
    static const SettingObject* Find(const eng::Guid& guid); // anywhere in the tree

    /// Adds an object to a loaded tree: tests build their settings so.
    template <class T> static T& Add(std::string_view name)
    {
        return static_cast<T&>(AddMade(name, eng::typeOf<T>(), nullptr));
    }
    template <class T> static T& Add(std::string_view name, BaseSettingsCollection& parent)
    {
        return static_cast<T&>(AddMade(name, eng::typeOf<T>(), &parent));
    }

    // Live data patches the tree here: each object before it is initialised, and once before all start.
    static eng::Notice<SettingObject&>& BeforeInitialize();
    static eng::Notice<>& BeforeOnStart();

private:
    friend class BaseSettingsCollection;
    static bool RequireLoaded();
    static void Enter(SettingObject& settings);
    static std::string ChildPath(const SettingObject& parent, std::string_view name);
    static uint32_t Group();
    void AddDefaults();
    static SettingObject& AddMade(
        std::string_view name, const eng::Type& type, BaseSettingsCollection* parent);
};

} // namespace Corvane
