/*
 * Fills the win screen from the run's finish data and pops the floor in when it is presented; the
 * base class does the rest of the setup.
 */
#include "battle/hud/ResultScreen.h"
#include "events/dungeon/DungeonFinishData.h"

namespace Corvane {

/// All floors of a run are won.
class DungeonWinScreen final : public ResultScreen {
    DESCRIBED(DungeonWinScreen, ResultScreen)
    FIELD(eng::Handle<TextHandler>, m_Floor); // the last one
    FIELD(eng::Handle<eng::Object>, m_FloorGroup);
    FIELD(eng::Handle<eng::Object>, m_RecordGroup);

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        if (const auto* dungeon = dataDelivery.Get<DungeonFinishData>()) {
            m_Floor->SetText(std::to_string(dungeon->Floor));
            m_RecordGroup->setActive(dungeon->IsRecord);
        }
        // Hidden by its scale until Present pops it in; otherwise it could be seen at full size
        // first.
        m_FloorGroup->setLocalScale(eng::Vec3(0));
        return ResultScreen::OnSetupBeforeShow(dataDelivery);
    }
    // Left empty, so this step adds nothing to what the setup has filled in.
    void ShowResult(const GameFinishData&, const MatchData&) override { }
    eng::Task<> Present() override
    {
        PopIn(*m_FloorGroup, 2.2f, 0.26);
        return eng::finished();
    }
};

} // namespace Corvane
