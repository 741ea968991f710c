#include "abilities/loot/ChestSetting.h"
#include "abilities/loot/RollTableService.h"
#include "cards/gems/GemSetting.h"
#include "core/ui/ImageExtensions.h"
#include "engine/ui/Canvases.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/tooltips/TooltipScreenSceneryData.h"

namespace Corvane {

/// A small panel beside what the player has touched: its name, what it is for, and what it holds.
class TooltipScreen final : public SimpleScreen {
    DESCRIBED(TooltipScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Rectangle>, m_Panel);
    FIELD(eng::Handle<eng::Rectangle>, m_Arrow); // on the edge towards what it explains
    FIELD(eng::Handle<eng::Object>, m_Told); // holds icon, title and text
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Title);
    FIELD(eng::Handle<TextHandler>, m_Text);
    FIELD(eng::Handle<eng::Object>, m_RewardsContent);
    FIELD(eng::Handle<ItemSlotWidget>, m_RewardSlotWidget);
    FIELD(float, m_TextWidth) = 600; // at most; longer texts wrap
    FIELD(float, m_Distance) = 24; // from what it explains
    FIELD(float, m_Margin) = 32; // to the edge of the screen

    eng::Handle<eng::Rectangle> m_Anchor;

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        TooltipScreenSceneryData told = *dataDelivery.Require<TooltipScreenSceneryData>();
        m_Anchor = told.Anchor;
        RewardPreview held;
        if (told.Item.Sid.IsValid()) {
            const IItemSettings& item = *told.Item.Sid;
            told.Title = item.GetItemName();
            const auto* gem = dynamic_cast<const GemSetting*>(&item);
            if (gem && told.Item.Rid.IsValid())
                told.Text = gem->GetFullDescription(told.Item.Rid);
            else if (const auto* described = dynamic_cast<const IItemDescription*>(&item))
                told.Text = described->GetDescription();
            if (const auto* chest = dynamic_cast<const ChestSetting*>(&item))
                held = Service<RollTableService>().GetRewardPreview(chest->m_RollTableId);
        }
        m_Told->setActive(!told.Title.empty() || !told.Text.empty());
        m_Icon->object().setActive(!told.Icon.isEmpty());
        eng::detach(LoadSprite(m_Icon, told.Icon));
        Write(*m_Title, told.Title);
        Write(*m_Text, told.Text);
        ShowItems(told.Rewards, held);
        return eng::finished();
    }

    void OnShow(bool) override
    {
        eng::Canvases::current().layoutNow(m_Panel.get());
        StayBeside();
    }
    void OnUpdate(float, bool) override { StayBeside(); }
    void StayBeside()
    {
        if (m_Anchor)
            PlaceBeside(*m_Anchor);
    }

    void Write(TextHandler& handler, const std::string& text) const
    {
        handler.SetText(text);
        handler.object().setActive(!text.empty());
        const eng::Vec2 size = handler.GetLabel()->preferredSize(m_TextWidth);
        eng::Rectangle::require(handler.object()).setSize(glm::ceil(size));
    }

    void ShowItems(const ItemList& rewards, const RewardPreview& held)
    {
        const size_t count = rewards.size() + held.size();
        m_RewardsContent->setActive(count > 0);
        const std::vector<ItemSlotWidget*> slots
            = PopulateChildWidgets(*m_RewardsContent, *m_RewardSlotWidget, count, Widgets(), Surplus::Hide);
        for (size_t i = 0; i < rewards.size(); ++i)
            slots[i]->SetItem(rewards[i]);
        for (size_t i = 0; i < held.size(); ++i)
            slots[rewards.size() + i]->SetPreview(held[i]);
    }

    /// Above it, where no finger hides the panel, if there is room.
    void PlaceBeside(const eng::Rectangle& anchor)
    {
        const eng::Rectangle& screen = *m_Panel->parent();
        const eng::Rect room = screen.area();
        eng::Vec2 low(FLT_MAX), high(-FLT_MAX);
        for (const eng::Vec3& corner : anchor.corners()) {
            const eng::Vec2 point
                = screen.toLocal(eng::Vec2(corner)).value_or(eng::Vec2(0)) - eng::Vec2(room.x, room.y);
            low = glm::min(low, point);
            high = glm::max(high, point);
        }
        const eng::Vec2 size = m_Panel->size();
        const bool isAbove = high.y + m_Distance + size.y <= room.height - m_Margin;
        const eng::Vec2 wanted{
            (low.x + high.x - size.x) / 2, isAbove ? high.y + m_Distance : low.y - m_Distance - size.y};
        const eng::Vec2 place
            = glm::max(glm::min(wanted, room.size() - size - m_Margin), eng::Vec2(m_Margin));
        m_Panel->placeInParent(eng::Axis::Horizontal, place.x, size.x);
        m_Panel->placeInParent(eng::Axis::Vertical, place.y, size.y);

        const float arrow = m_Arrow->size().x;
        const float at = std::clamp((low.x + high.x) / 2 - place.x, arrow, size.x - arrow);
        m_Arrow->setAnchors(eng::Vec2(0, isAbove ? 0 : 1), eng::Vec2(0, isAbove ? 0 : 1));
        m_Arrow->setPosition({at, 0});
    }
};

} // namespace Corvane
