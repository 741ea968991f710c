#pragma once

#include "framework/IContext.h"

namespace Corvane {

/// Holds locators that others own: the game's or a scene's.
class Context final : public IContext {
public:
    using IContext::Settings;
    using IContext::UserData;
    DependencyLocator& Services() const override { return Ask(m_Services, "services"); }
    DependencyLocator& UserData() const override { return Ask(m_UserData, "saved data"); }
    DependencyLocator& Settings() const override { return Ask(m_Settings, "settings"); }

    void SetServices(DependencyLocator* services) { m_Services = services; }
    void SetUserData(DependencyLocator* userData) { m_UserData = userData; }
    void SetSettings(DependencyLocator* settings) { m_Settings = settings; }

private:
    static DependencyLocator& Ask(DependencyLocator* locator, const char* name);

    DependencyLocator* m_Services = nullptr;
    DependencyLocator* m_UserData = nullptr;
    DependencyLocator* m_Settings = nullptr;
};

/// Data handed to a scene, a state or a screen: the receiver takes it out by type.
class RuntimeDataDelivery final : public DependencyLocator { };

} // namespace Corvane
