#pragma once

#include "core/Lifecycle.h"
#include "core/ui/TextHandler.h"
#include "quests/system/QuestSystemService.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// Opens the quests of a vendor, and tells how many rewards wait there.
class QuestTabWidget final : public ScreenWidget, public IStarteableWithContext {
    DESCRIBED(QuestTabWidget, ScreenWidget)
    FIELD(std::vector<QuestSystemVendorSettingId>, m_Vendors); // in turn, as they open; hidden before
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Object>, m_Open); // shown while its quests are
    FIELD(eng::Handle<eng::Object>, m_Notification);
    FIELD(eng::Handle<TextHandler>, m_NotificationCount);

public:
    QuestVendor* Vendor() const { return m_Vendor; } // the newest; none: nothing to do there yet
    std::vector<const Quest*> GetQuests() const { return Service<QuestSystemService>().GetQuests(m_Vendors); }
    int GetChapter() const { return m_Chapter; } // from 1; 0: its quests come again and again
    int GetClaimableCount() const { return m_ClaimableCount; }
    void Refresh();
    void SetOpen(bool isOpen) { m_Open->setActive(isOpen); }
    eng::Notice<QuestTabWidget&> Clicked;

private:
    void OnStart(IContext& context) override;
    void OnClicked() { Clicked.tell(*this); }

    QuestVendor* m_Vendor = nullptr;
    int m_Chapter = 0;
    int m_ClaimableCount = 0;
};

} // namespace Corvane
