#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "castle/campaign/StoryActs.h"
#include "castle/hub/StoryStageWidget.h"
#include "castle/map/StoryMapWidget.h"
#include "engine/ui/Block.h"

namespace Corvane {

/// A stage on the map with the stones that lead to it, or a folded act. A tap chooses it.
class StoryMapNode final : public StoryActCell {
    DESCRIBED(StoryMapNode, StoryActCell)
    FIELD(eng::Handle<StoryMapWidget>, m_Map);
    FIELD(eng::Handle<eng::Rectangle>, m_Node);
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<TextHandler>, m_Number);
    FIELD(eng::Handle<eng::Object>, m_Done); // these four are its looks
    FIELD(eng::Handle<eng::Object>, m_Newest);
    FIELD(eng::Handle<eng::Object>, m_Locked);
    FIELD(eng::Handle<eng::Object>, m_Boss);
    FIELD(eng::Handle<eng::Group>, m_Skull); // pales while the boss is locked
    FIELD(eng::Handle<eng::Object>, m_Lock);
    FIELD(eng::Handle<eng::Object>, m_Chest); // while one waits here
    FIELD(eng::Handle<eng::Object>, m_StarsGroup);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_Stars);
    FIELD(std::vector<eng::Handle<eng::Block>>, m_Stones);
    FIELD(float, m_StoneDistance) = 104; // so far beside the middle of both entries; nearer ones are hidden
    StoryActPair m_Entry;

    void show(const StoryActPair& entry) override
    {
        m_Button->SetListener({this, &StoryMapNode::OnClick});
        m_Entry = entry;
        const auto& castle = context().Game->Service<CastleService>();
        const StageDifficulty difficulty = castle.GetSelectedDifficulty();
        const StageSettingId& stage = entry.StageSettingId;
        const bool isAct = entry.IsActShown();
        const bool isOpen = isAct
            ? context().Game->Service<StoryActs>().IsStoryActUnlocked(entry.StoryActSettingId)
            : castle.IsStageUnlocked(stage, difficulty);
        const bool isWon = !isAct && castle.IsStageCleared(stage, difficulty);
        const bool isBoss = !isAct && stage->IsBossStage();
        m_Number->SetText(!isOpen || isBoss ? ""
                : isAct                     ? entry.StoryActSettingId->GetStoryActNumber()
                                            : std::to_string(castle.GetStageNumber(stage)));
        m_Boss->setActive(isBoss);
        m_Skull->setAlpha(isOpen ? 1 : StoryStageWidget::LockedBossAlpha);
        m_Done->setActive(isWon && !isBoss);
        m_Newest->setActive(isOpen && !isWon && !isBoss);
        m_Locked->setActive(!isOpen && !isBoss);
        m_Lock->setActive(!isOpen);
        const auto hasChest = [&](const StageSettingId& won) {
            return context().Game->Service<StageRewards>().HasUncollectedReward(won, difficulty);
        };
        m_Chest->setActive(
            isAct ? std::ranges::any_of(entry.StoryActSettingId->Stages, hasChest) : hasChest(stage));
        m_StarsGroup->setActive(isWon);
        const bool isHard = difficulty == StageDifficulty::Epic; // there is only one star, in the middle
        const int stars = isWon ? castle.GetNumberOfStars(stage, difficulty) : 0;
        for (size_t i = 0; i < m_Stars.size(); ++i) {
            m_Stars[i]->parent()->setActive(!isHard || i == 1);
            m_Stars[i]->setActive(static_cast<int>(i) < stars);
        }
        for (const eng::Handle<eng::Block>& stone : m_Stones)
            stone->setHue(isOpen ? "gold" : "stone");
    }

    void moveTo(float) override
    {
        const auto index = static_cast<float>(entry());
        const eng::Vec2 place = m_Map->PlaceOf(index), before = m_Map->PlaceOf(index - 1);
        m_Node->setPosition(place);
        m_Node->object().setLocalScale(eng::Vec3(0.5f + 0.5f * context().SpreadOf(m_Entry)));
        const bool followsInItsAct = !m_Entry.IsActShown() && entry() > m_Entry.FirstIndex;
        const float step = 1 / static_cast<float>(m_Stones.size() + 1);
        for (size_t i = 0; i < m_Stones.size(); ++i) {
            const eng::Vec2 stone = m_Map->PlaceOf(index - 1 + step * static_cast<float>(i + 1));
            const float room = std::min(glm::distance(stone, place), glm::distance(stone, before));
            m_Stones[i]->object().setActive(followsInItsAct && room > m_StoneDistance);
            eng::Rectangle::require(m_Stones[i]->object()).setPosition(stone);
        }
    }

    void OnClick()
    {
        list()->scrollTo(entry(), 0.25f);
        GuiButton::Rest(); // "Battle" may come under the finger: a second tap would begin it
    }
};

} // namespace Corvane
