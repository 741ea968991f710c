#include "castle/wall/SkinWidget.h"

#include "abilities/attributes/ElementSetting.h"
#include "core/ui/ImageExtensions.h"

namespace Corvane {

void SkinWidget::created()
{
    m_EquipButton->SetListener({this, &SkinWidget::OnEquip});
    m_PictureButton->SetListener({this, &SkinWidget::OnPicture});
    m_BuyButton->Bought.add({this, &SkinWidget::OnPicture}); // players want to see what they have got
    if (m_SkillButton)
        m_SkillButton->SetListener({this, &SkinWidget::OnSkill});
    m_EventButton->SetListener({this, &SkinWidget::OnEvent});
}

void SkinWidget::SetLook(const SkinLook& look)
{
    eng::detach(LoadSprite(m_Icon, look.Icon));
    eng::detach(LoadSprite(m_ElementIcon, look.Element->Icon));
    m_Name->SetText(look.Name);
    m_Description->SetText(look.Description);
}

void SkinWidget::HideAll()
{
    m_Frame->setHue(m_Hue);
    m_LockedGroup->setActive(false);
    m_BuyButton->SetProduct({});
    m_EquipButton->object().setActive(false);
    m_EquipedGroup->setActive(false);
    m_EventButton->object().setActive(false);
}

void SkinWidget::ShowLocked(const std::string& reason)
{
    HideAll();
    m_LockedGroup->setActive(true);
    m_LockedText->SetText(reason);
}

void SkinWidget::ShowPrice(const InventoryItemCreateData& price)
{
    HideAll();
    m_BuyButton->SetUse({.Asks = Question::Always});
    m_BuyButton->SetPrice(
        price, m_Description->GetText() + "\n\n" + m_Name->GetText(), {this, &SkinWidget::OnBuy});
}

void SkinWidget::ShowPrice(const ShopProductSettingsId& product, const std::string& description)
{
    HideAll();
    m_BuyButton->SetUse({.Description = description, .Asks = Question::Always});
    m_BuyButton->SetProduct(product);
}

void SkinWidget::ShowOwned(bool isWorn)
{
    HideAll();
    if (isWorn) {
        m_Frame->setHue("gold");
        SetNew(false); // its owner has just chosen it
    }
    m_EquipedGroup->setActive(isWorn);
    m_EquipButton->object().setActive(!isWorn);
}

void SkinWidget::ShowEvent(const std::string& name, SkinEventTime time, eng::DateTime until)
{
    m_EventButton->object().setActive(true);
    m_EventName->SetText(name);
    for (size_t i = 0; i < m_EventTimers.size(); ++i)
        m_EventTimers[i]->object().setActive(i == static_cast<size_t>(time));
    m_EventTimers[static_cast<size_t>(time)]->SetEndTime(until);
}

} // namespace Corvane
