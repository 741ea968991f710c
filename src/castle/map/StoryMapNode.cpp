#include "castle/campaign/CastleService.h"
#include "castle/map/StoryMapWidget.h"
#include "engine/ui/Block.h"

namespace Corvane {

/// A stage on the map, or a folded act, with the stones that lead to it. A tap chooses it.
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
    FIELD(eng::Handle<eng::Object>, m_Lock);
    FIELD(eng::Handle<eng::Object>, m_StarsGroup);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_Stars);
    FIELD(std::vector<eng::Handle<eng::Block>>, m_Stones);
    FIELD(float, m_StonesFrom) = 0.28f; // shares of the way from the entry before
    FIELD(float, m_StonesTo) = 0.74f;

    void show(const StoryActPair& entry) override
    {
        m_Button->SetListener({this, &StoryMapNode::OnClick});
        const CastleService& castle = *context().CastleService;
        StoryActs& acts = castle.Acts();
        const StageDifficulty difficulty = castle.GetSelectedDifficulty();
        const StageSettingId& stage = entry.StageSettingId;
        const bool isAct = entry.IsActShown();
        const bool isOpen = isAct ? acts.IsStoryActUnlocked(entry.StoryActSettingId)
                                  : castle.IsStageUnlocked(stage, difficulty);
        const bool isWon = !isAct && castle.IsStageCleared(stage, difficulty);
        const bool isBoss = !isAct && stage->IsBossStage();
        m_Number->SetText(!isOpen || isBoss ? ""
                : isAct                     ? entry.StoryActSettingId->GetStoryActNumber()
                                            : std::to_string(castle.GetStageNumber(stage)));
        m_Boss->setActive(isBoss);
        m_Done->setActive(isWon && !isBoss);
        m_Newest->setActive(isOpen && !isWon && !isBoss);
        m_Locked->setActive(!isOpen && !isBoss);
        m_Lock->setActive(!isOpen && !isBoss);
        m_StarsGroup->setActive(isWon);
        const int stars = isWon ? castle.GetNumberOfStars(stage, difficulty) : 0;
        for (size_t i = 0; i < m_Stars.size(); ++i)
            m_Stars[i]->setActive(static_cast<int>(i) < stars);
        for (const eng::Handle<eng::Block>& stone : m_Stones) {
            stone->object().setActive(this->entry() > 0);
            stone->setHue(isOpen ? "gold" : "stone");
        }
    }

    void moveTo(float) override
    {
        const auto index = static_cast<float>(entry());
        m_Node->setPosition(m_Map->PlaceOf(index));
        const float step = (m_StonesTo - m_StonesFrom) / static_cast<float>(m_Stones.size() - 1);
        for (size_t i = 0; i < m_Stones.size() && entry() > 0; ++i)
            eng::Rectangle::require(m_Stones[i]->object())
                .setPosition(m_Map->PlaceOf(index - 1 + m_StonesFrom + step * static_cast<float>(i)));
    }

    void OnClick() { list()->scrollTo(entry(), 0.25f); }
};

} // namespace Corvane
