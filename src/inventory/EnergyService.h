#pragma once

#include "core/Lifecycle.h"
#include "framework/IActivate.h"
#include "framework/IGameState.h"
#include "framework/UsesContext.h"
#include "inventory/IInventoryController.h"

namespace Corvane {

class CommonData;
class ItemSettingsCollection;

/// For VIP passes that let their holder store more.
class IMaxEnergySetting : public virtual Locatable {
public:
    virtual int GetMaxEnergy() const = 0;
};

/// Refills the energy that battles cost: one unit a period, up to the maximum, also while the game is closed.
/// More than the maximum can be bought or won; then it waits until some is spent.
class EnergyService final : public IStarteableWithContext,
                            public IActivate,
                            public ISlowUpdate,
                            public IGameplayState,
                            public UsesContext {
public:
    void OnStart(IContext& context) override;
    void Activate() override;

    int GetEnergyCount() const;
    int GetMaxEnergy() const;
    bool MaxEnergyReached() const { return GetEnergyCount() >= GetMaxEnergy(); }
    eng::DateTime GetNextIncrementTime() const; // UTC; the smallest: no unit is on its way
    eng::DateTime GetTimeUntilFull() const;

    eng::Notice<> Changed; // the count, the maximum or the time of the next unit

private:
    void OnSlowUpdate(float time) override;
    void ChangeGameplayState(bool gameplayRunning) override { m_GameplayRunning = gameplayRunning; }
    void OnEnergyChanged(const ItemPointer&, ItemChangeStatus, int) { Refresh(); }
    void Refresh();
    void AddEnergy();
    void RenewNotification();

    const ItemSettingsCollection* m_Items = nullptr;
    CommonData* m_CommonData = nullptr;
    bool m_GameplayRunning = false;
};

} // namespace Corvane
