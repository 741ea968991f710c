#pragma once

#include "core/Lifecycle.h"
#include "engine/objects/Callback.h"
#include "engine/objects/Object.h"
#include "framework/UsesContext.h"
#include "inventory/InventoryIds.h"
#include "inventory/InventoryItemCreateData.h"
#include "inventory/widgets/GainNotices.h"

namespace Corvane {

class CurrencyFlyoverSettings;
struct RewardInfo;

/// Shows players what they have just got: it flies into its counter, which leaves out what is still on its
/// way, or a small notice tells it.
class CurrencyFlyoverService final : public IStarteableWithContextAsync, public UsesContext {
public:
    eng::Task<> OnStartAsync(IContext& context) override;
    void OnFinishAsync(IContext&) override { eng::destroy(m_Canvas.get()); }

    /// A counter of that item; the one that came last is used.
    void AddTarget(const ItemSettingsID& item, eng::Object& place);
    void RemoveTarget(const eng::Object& place); // nothing arrives there any more
    int GetFlying(const eng::Object& place) const;

    /// For whatever no screen of its own shows. The player has it already; `from` is a point in the canvas of
    /// a screen.
    void Gain(const RewardInfo& reward, eng::Vec3 from);
    void Gain(const InventoryItemCreateData& reward, eng::Vec3 from);
    /// Only what has a counter here; false: this hasn't.
    bool Fly(const InventoryItemCreateData& reward, eng::Vec3 from);

    /// For screens that show a reward: counters leave it out as long as the answer is kept.
    using Held = std::shared_ptr<const ItemList>;
    Held Hold(ItemList shown);
    void LetFly(Held& held, eng::Vec3 from); // when the screen closes, into the counters that it has covered

    eng::Notice<> Changed; // what is on its way

private:
    struct Target {
        ItemSettingsID Item;
        eng::Handle<eng::Object> Place;
        int Flying = 0;
        std::vector<eng::Handle<eng::Object>> Icons{};
        eng::Handle<eng::Object> Light{}; // that flashes over it; none until the first lands
    };
    bool IsOnTop(const Target& target) const; // not covered by another screen
    void Tell(const InventoryItemCreateData& item, GainNotices::Fate fate);
    void Launch(Target& target, eng::Vec3 from, int amount, double delay);
    void Land(const eng::Handle<eng::Object>& icon, int amount);
    void Flash(Target& target) const;

    const CurrencyFlyoverSettings* m_Settings = nullptr;
    eng::Handle<eng::Object> m_Canvas;
    std::vector<Target> m_Targets;
    std::vector<std::weak_ptr<const ItemList>> m_Held;
};

} // namespace Corvane
