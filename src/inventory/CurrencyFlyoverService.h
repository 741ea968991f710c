#pragma once

#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"
#include "engine/objects/Object.h"
#include "inventory/InventoryIds.h"
#include "inventory/InventoryItemCreateData.h"

namespace Corvane {

class CurrencyFlyoverSettings;

/// Lets currencies that the player has just got fly into a counter, which leaves out what is still on its
/// way.
class CurrencyFlyoverService final : public IStarteableWithContextAsync {
public:
    eng::Task<> OnStartAsync(IContext& context) override;
    void OnFinishAsync(IContext&) override { eng::destroy(m_Canvas.get()); }

    /// A counter of that item; the one that came last is used.
    void AddTarget(const ItemSettingsID& item, eng::Object& place);
    void RemoveTarget(const eng::Object& place); // nothing arrives there any more
    int GetFlying(const eng::Object& place) const;

    /// From a point in the canvas of a screen. The player has it already. False: it has no counter here.
    bool Fly(const InventoryItemCreateData& reward, eng::Vec3 from);
    eng::Notice<> Changed; // what is on its way

private:
    struct Target {
        ItemSettingsID Item;
        eng::Handle<eng::Object> Place;
        int Flying = 0;
        std::vector<eng::Handle<eng::Object>> Icons;
    };
    void Launch(Target& target, eng::Vec3 from, int amount, double delay);
    void Land(const eng::Handle<eng::Object>& icon, int amount);

    const CurrencyFlyoverSettings* m_Settings = nullptr;
    eng::Handle<eng::Object> m_Canvas;
    std::vector<Target> m_Targets;
};

} // namespace Corvane
