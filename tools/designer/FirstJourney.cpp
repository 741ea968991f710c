/*
 * Walks a new player through the campaign without battles and gathers what blocks or misleads him.
 * NewPlayer first looks through the events of a year, then takes the stages at the common and
 * after that at the hard difficulty: it checks that the stage is open, looks at the quests on the
 * common round, and records the win before the next check. A closed stage or act ends the walk
 * with what was found so far. FirstJourney::Play runs it in a headless game, which must outlive
 * the player because he holds references into it.
 */
#include "designer/FirstJourney.h"

#include "battle/agents/enemies/BaseEnemySetting.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StoryActSetting.h"
#include "castle/campaign/StoryActs.h"
#include "designer/HeadlessGame.h"
#include "events/eventery/EventSchedulerSettings.h"
#include "events/eventery/EventeryEventSetting.h"
#include "minigames/core/MiniGameBaseSettings.h"
#include "quests/system/QuestSystemService.h"
#include "settings/SettingsFiles.h"
#include "settings/SettingsManager.h"
#include "userdata/time/ITimeService.h"

#include <set>

namespace Corvane {

namespace {

/// "ConditionStageUnlocked, ConditionStoryActStars": what doesn't hold, without what only joins others.
void AddOpen(const ConditionInfo& info, std::string& names)
{
    // A condition that holds ends the search here, whatever its children say. Of one that doesn't,
    // the innermost open ones are named.
    if (info.Status)
        return;
    if (info.Childs.empty())
        names += (names.empty() ? "" : ", ") + info.Name;
    for (const ConditionInfo& child : info.Childs)
        AddOpen(child, names);
}

// Good for one Play, since that moves the result out and leaves the castle with the wins.
class NewPlayer {
public:
    explicit NewPlayer(IContext& context)
        : m_Context(context)
        , m_Castle(context.Service<CastleService>())
        , m_Acts(context.Service<StoryActs>())
        , m_Stages(m_Castle.GetMainCastleId()->Stages)
    {
    }

    FirstJourney Play()
    {
        LookAtGames();
        for (const StageDifficulty difficulty : {StageDifficulty::Common, StageDifficulty::Epic}) {
            m_Castle.SetDifficulty(difficulty);
            // Here won is both the number of stages behind him and the index of the next one.
            for (size_t won = 0; won < m_Stages.size(); ++won) {
                if (!CanEnter(won, difficulty))
                    return std::move(m_Result); // what comes behind it waits for this one
                if (difficulty == StageDifficulty::Common)
                    LookAtQuests(won);
                m_Castle.UpdateStageData(m_Stages[won], 1, 60, difficulty);
            }
        }
        return std::move(m_Result);
    }

private:
    bool CanEnter(size_t won, StageDifficulty difficulty)
    {
        const StageSettingId& stage = m_Stages[won];
        const StoryActSettingId act = m_Acts.GetActFromStage(stage, difficulty);
        const std::string who = " for who has won all " + std::to_string(won) + " stages before"
            + (difficulty == StageDifficulty::Epic ? " on hard" : "");
        // The act is asked first, so a closed act is named rather than the stage in it. A stage
        // without an act goes on to its own check.
        if (!act.IsEmpty() && !m_Acts.IsStoryActUnlocked(act)) {
            std::string open;
            if (act->UnlockCondition)
                AddOpen(act->UnlockCondition->GetStatus(m_Context), open);
            Tell(*act, "never opens" + who + ": look at " + open + " in its UnlockCondition");
            return false;
        }
        if (!m_Castle.IsStageUnlocked(stage, difficulty)) {
            Tell(*stage, "never opens" + who);
            return false;
        }
        return true;
    }

    /// Those that end before he can have got further. Others may wait for him.
    void LookAtQuests(size_t won)
    {
        for (const auto& id :
            SettingsManager::Get<QuestSystemVendorSettingCollection>()->GetAllSettingIds()) {
            QuestVendor& vendor = m_Context.Service<QuestSystemService>().GetVendor(id);
            vendor.Update({});
            if (!id->TimeCondition)
                continue;
            // With 2 stages won the next has index 2: a goal first met at index 2 is fine, one at
            // index 5 is told as stage 6. The insert stands last because it marks the quest as
            // told, and may do so only when a hint follows.
            for (const Quest* quest : vendor.GetQuests())
                for (const auto& goal : quest->SettingsId()->Goals)
                    if (const size_t first = FirstStageWith(goal->Thing());
                        first > won && m_Told.insert(quest->SettingsId().GetGuid()).second)
                        m_Result.Hints.push_back(quest->SettingsId()->GetPath() + ": who has won "
                            + std::to_string(won) + " stages may get it, and can do it from stage "
                            + std::to_string(first + 1) + " on");
        }
    }

    /// The hub has room for one of them, and for one more that belongs to a festival.
    void LookAtGames()
    {
        constexpr int Days = 365;
        for (int day = 0; day < Days; ++day) {
            std::map<bool, EventeryEventSettingId> running; // by whether it's a festival's
            for (const EventeryEventSettingId& event : EventsIn(eng::TimeSpan::ofDays(day))) {
                const auto* game = dynamic_cast<const MiniGameBaseSettings*>(event.GetSettings());
                if (!game)
                    continue;
                // The event that came first on that day stays in the map, and later ones of its
                // kind are held against it. The same event listed twice is no clash.
                const EventeryEventSettingId& first
                    = running.try_emplace(game->m_HolidayEvent, event).first->second;
                if (!(first == event) && m_Told.insert(event.GetGuid()).second)
                    m_Result.Hints.push_back(event->GetPath() + ": has days on which " + first.ToString()
                        + " runs, too. The hub shows only one of them");
            }
        }
    }

    // Joins two calendars: the schedulers take the distance from now, while the events of the
    // groups are asked for their window around that time. Nothing removes an event that both of
    // them name.
    std::vector<EventeryEventSettingId> EventsIn(eng::TimeSpan later) const
    {
        const auto& time = m_Context.Service<ITimeService>();
        std::vector<EventeryEventSettingId> events;
        for (const auto& group :
            SettingsManager::Get<EventSchedulerGroupSettingCollection>()->GetAllSettingIds())
            for (const ScheduledEvent& event : group->GetEvents(time, later))
                events.push_back(event.EventId);
        const eng::DateTime then = time.Now() + later;
        for (const auto& group : SettingsManager::Get<EventeryGroupSettingCollection>()->GetAllSettingIds())
            for (const EventeryEventSettingId& event : group->Events)
                if (const auto window = event->GetNextWindow(then, m_Context);
                    window.Start <= then && then < window.End)
                    events.push_back(event);
        return events;
    }

    /// 0 for what isn't bound to a stage, or comes in none: events have enemies, too.
    size_t FirstStageWith(const eng::Guid& thing) const
    {
        const SettingObject* settings = thing.isEmpty() ? nullptr : SettingsManager::Find(thing);
        const bool isEnemy = dynamic_cast<const BaseEnemySetting*>(settings);
        for (size_t i = 0; settings && i < m_Stages.size(); ++i)
            if (m_Stages[i].GetGuid() == thing
                || (isEnemy
                    && std::ranges::count(m_Stages[i]->GetUniqueEnemies(), thing, &SettingsIDBase::GetGuid)
                        > 0))
                return i;
        // This is also the index of the first stage. LookAtQuests asks whether the result is
        // greater than won, so in both cases it has nothing to tell.
        return 0;
    }

    void Tell(const SettingObject& settings, const std::string& mistake)
    {
        const SettingsPart own = SettingsFiles::PartsOf(settings.GetPath()).back();
        m_Result.Mistakes.push_back(own.PlaceOf(*own.Json) + ": " + mistake);
    }

    // m_Castle must stay ahead of m_Stages: members are initialised in the order of declaration,
    // and the stages are read through it.
    IContext& m_Context;
    CastleService& m_Castle;
    const StoryActs& m_Acts;
    const std::vector<StageSettingId>& m_Stages;
    // Quests and events that have a hint already, so that later stages and days don't repeat it.
    std::set<eng::Guid> m_Told;
    FirstJourney m_Result;
};

} // namespace

FirstJourney FirstJourney::Play()
{
    HeadlessGame game({});
    game.WaitForFirstScenery();
    return NewPlayer(game.Context()).Play();
}

} // namespace Corvane
