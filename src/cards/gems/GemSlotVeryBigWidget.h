#pragma once

#include "cards/gems/GemInfoWidget.h"
#include "engine/ui/Toggle.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

/// The chosen gem, and all that can be done with it: into a socket or out of it, locked, or refined.
class GemSlotVeryBigWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(GemSlotVeryBigWidget, ScreenWidget)
    FIELD(eng::Handle<GemInfoWidget>, m_GemInfo);
    FIELD(eng::Handle<GuiButton>, m_EquipButton);
    FIELD(eng::Handle<GuiButton>, m_RemoveButton);
    FIELD(eng::Handle<GuiButton>, m_RefineButton); // only shown for those that the jeweller refines
    FIELD(eng::Handle<eng::Toggle>, m_LockButton);
    FIELD(eng::Handle<TextHandler>, m_LockedSlotsText); // in which sets it is
    FIELD(LocalizedTermId, m_LockedSlotsTerm); // {0}: "A C"
    FIELD(eng::Handle<GuiButton>, m_UselessButton); // a gem of its kind is in there, as good or better
    FIELD(LocalizedTermId, m_UselessText); // what it answers; {0}: the gear
    FIELD(LocalizedTermId, m_RemovedText); // when it has been taken out
    FIELD(std::vector<LocalizedTermId>, m_EquipTexts); // what is said of each EquipResult but Full

public:
    void SetGem(int uid);
    eng::Notice<> ReplaceWanted; // all sockets are taken: which gem shall make room?
    eng::Notice<int> Refined; // into that gem

private:
    void Initialize(IContext& context) override;
    void OnEquipGem();
    void OnUseless();
    void OnRemoveGem();
    void OnLock(bool locked);
    void OnRefineGem() { eng::detach(RefineGem()); }
    eng::Task<> RefineGem();

    int m_GemUid = -1;
};

} // namespace Corvane
