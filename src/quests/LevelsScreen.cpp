#include "cards/BaseUnitSetting.h"
#include "core/ui/ImageExtensions.h"
#include "engine/text/PlayerFormat.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Group.h"
#include "engine/ui/ScrollView.h"
#include "framework/IContext.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "quests/ConditionUserLevel.h"
#include "quests/LevelUpInfo.h"
#include "quests/UserLevelService.h"
#include "quests/UserLevelSettings.h"
#include "ui/conditions/GraphicsConditionWrapperSetting.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/tooltips/TooltipButtonWidget.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// One level, and what it brings.
class LevelRewardItemWidget final : public ScreenWidget {
    DESCRIBED(LevelRewardItemWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Group>, m_Group);
    FIELD(eng::Handle<TextHandler>, m_PointLevelText);
    FIELD(eng::Handle<eng::Object>, m_NextLevelGroup);
    FIELD(eng::Handle<eng::Object>, m_Reached);
    FIELD(eng::Handle<eng::Object>, m_Cards); // those that join, with their names
    FIELD(eng::Handle<ItemSlotWidget>, m_CardTemplate);
    FIELD(eng::Handle<eng::Object>, m_Content); // all else
    FIELD(eng::Handle<ItemSlotWidget>, m_SimpleRewardWidget); // what each reward is a copy of
    FIELD(eng::Handle<eng::Image>, m_Opens); // what the player can do from then on; most levels have none
    FIELD(float, m_ReachedAlpha) = 0.55f;
    FIELD(float, m_LowHeight) = 0; // of a level that nobody joins at

public:
    void Show(int level, int current, const ItemList& rewards, const GraphicsConditionWrapperSetting* opens)
    {
        m_Opens->object().setActive(opens);
        if (opens) {
            eng::detach(LoadSprite(m_Opens, opens->m_Icon));
            m_Opens->object().get<TooltipButtonWidget>()->SetTitle(opens->m_Opens);
        }
        m_PointLevelText->SetText(std::to_string(level));
        m_NextLevelGroup->setActive(level == current + 1);
        m_Reached->setActive(level <= current);
        m_Group->setAlpha(level <= current ? m_ReachedAlpha : 1);
        ItemList cards, others;
        for (const InventoryItemCreateData& reward : rewards) {
            const bool isCard = dynamic_cast<const BaseUnitSetting*>(reward.Sid.GetSettings());
            (isCard ? cards : others).push_back(reward);
        }
        m_Cards->setActive(!cards.empty());
        if (cards.empty())
            eng::Rectangle::require(object()).setSize(eng::Axis::Vertical, m_LowHeight);
        Fill(*m_Cards, *m_CardTemplate, cards);
        Fill(*m_Content, *m_SimpleRewardWidget, others);
    }

private:
    void Fill(eng::Object& row, const ItemSlotWidget& original, const ItemList& items)
    {
        const auto slots = PopulateChildWidgets(row, original, items.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < slots.size(); ++i)
            slots[i]->SetItem(items[i]);
    }
};

/// All levels with their rewards, the present one in the middle, and how far the next one is.
class LevelsScreen final : public SimpleScreen {
    DESCRIBED(LevelsScreen, SimpleScreen)
    FIELD(eng::Handle<ProgressBarWidget>, m_ProgressBar);
    FIELD(eng::Handle<TextHandler>, m_PointsLeftToNextLevelText);
    FIELD(LocalizedTermId, m_PointsLeftText); // {0}: experience, {1}: the present level, {2}: the next
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<LevelRewardItemWidget>, m_RowTemplate); // what each level's row is a copy of

    void OnShow(bool) override
    {
        auto& userLevelService = Service<UserLevelService>();
        const int current = userLevelService.GetLevel(), last = Settings<UserLevelSettings>().GetMaxLevel();
        m_ProgressBar->SetProgress(userLevelService.GetLevelProgress());
        m_PointsLeftToNextLevelText->SetText(userLevelService.ReachedMaxLevel()
                ? ""
                : m_PointsLeftText.GetTranslationFormatted(
                      eng::countForPlayer(userLevelService.GetXpLeftToNextLevel()), current, current + 1));
        const auto rows = PopulateChildWidgets(
            *m_Content, *m_RowTemplate, static_cast<size_t>(std::max(0, last - 1)), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < rows.size(); ++i) {
            const int level = static_cast<int>(i) + 2; // nobody has to reach the first
            rows[i]->Show(level, current,
                TokensAsCards(Settings<UserLevelSettings>().GetRewardsByLevel(level)), WhatOpensAt(level));
        }
        if (rows.empty())
            return;
        eng::Canvases::current().layoutNow(m_ScrollRect->content());
        const size_t present = static_cast<size_t>(std::clamp(current, 2, last) - 2);
        m_ScrollRect->setNormalisedPosition(
            m_ScrollRect->positionCentredOn(eng::Rectangle::require(rows[present]->object())));
    }

    /// None at most levels.
    const GraphicsConditionWrapperSetting* WhatOpensAt(int level) const
    {
        for (const auto& id : Settings<ConditionWrapperSettingCollection>().GetAllSettingIds()) {
            const auto* opened = eng::as<const GraphicsConditionWrapperSetting>(id.GetSettings());
            const auto* condition
                = opened ? eng::as<const ConditionUserLevel>(opened->m_Condition.get()) : nullptr;
            if (condition && condition->HoldsAt(level) && !condition->HoldsAt(level - 1))
                return opened;
        }
        return nullptr;
    }
};

} // namespace Corvane
