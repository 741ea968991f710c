#pragma once

#include "abilities/AbilityIds.h"
#include "core/ui/TextHandler.h"
#include "engine/ui/Block.h"
#include "engine/ui/Image.h"
#include "inventory/widgets/PayButtonWidget.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// What players see of a look that the wall or the castle can wear.
struct SkinLook {
    const eng::AssetAddress& Icon;
    const ElementSettingId& Element;
    std::string Name, Description;
};

/// What the time of a look's live event runs towards.
enum class SkinEventTime { End, Start, LastChance };

/// A look in a list: to be unlocked, bought or worn.
class SkinWidget final : public ScreenWidget {
    DESCRIBED(SkinWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Block>, m_Frame); // gold around the one that is worn
    FIELD(std::string, m_Hue) = "rare"; // around the others
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<eng::Image>, m_ElementIcon);
    FIELD(eng::Handle<TextHandler>, m_Name);
    FIELD(eng::Handle<TextHandler>, m_Description);
    FIELD(eng::Handle<eng::Object>, m_Notification); // it is new
    FIELD(eng::Handle<eng::Object>, m_LockedGroup);
    FIELD(eng::Handle<TextHandler>, m_LockedText);
    FIELD(eng::Handle<PayButtonWidget>, m_BuyButton);
    FIELD(eng::Handle<GuiButton>, m_EquipButton);
    FIELD(eng::Handle<eng::Object>, m_EquipedGroup);
    FIELD(eng::Handle<GuiButton>, m_SkillButton); // for looks that have skills
    FIELD(eng::Handle<GuiButton>, m_PictureButton); // tries it on, also before it is bought
    FIELD(eng::Handle<GuiButton>, m_EventButton); // names the live event that brings it, and leads there
    FIELD(eng::Handle<TextHandler>, m_EventName);
    FIELD(std::vector<eng::Handle<TimerWidget>>, m_EventTimers); // one for each SkinEventTime

public:
    void SetLook(const SkinLook& look);
    void SetNew(bool isNew) { m_Notification->setActive(isNew); }
    // One of these is shown at a time. A price always asks first, and tells what the look is good for.
    void ShowLocked(const std::string& reason);
    void ShowPrice(const InventoryItemCreateData& price); // whoever hears BuyClicked takes it
    void ShowPrice(const ShopProductSettingsId& product, const std::string& description); // which brings it
    void ShowOwned(bool isWorn);
    void ShowEvent(const std::string& name, SkinEventTime time, eng::DateTime until); // beside its price

    eng::Notice<SkinWidget&> BuyClicked, EquipClicked, SkillClicked, PictureClicked, EventClicked;

private:
    void created() override;
    void HideAll();
    void OnBuy() { BuyClicked.tell(*this); }
    void OnEquip() { EquipClicked.tell(*this); }
    void OnSkill() { SkillClicked.tell(*this); }
    void OnPicture() { PictureClicked.tell(*this); }
    void OnEvent() { EventClicked.tell(*this); }
};

} // namespace Corvane
