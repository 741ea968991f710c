#pragma once

#include "engine/objects/Callback.h"
#include "events/eventery/EventeryEventSetting.h"
#include "events/eventery/EventeryUserData.h"
#include "framework/UsesContext.h"

namespace Corvane {

enum class EventNews {
    None,
    Waiting, // something can be taken or done
    New, // the player hasn't seen it yet
    Finished, // there is nothing more to do until its end
};

/// What one running event does. The event service makes it when the event starts or the game does, updates
/// it about once a second, and drops it when its time is over. Screens follow `Changed`.
///
///     class GardenBehaviour final : public EventBehaviour<GardenSetting, GardenData> {
///         bool OnUpdate() override { return Data().Grow(Setting().Speed); }
///     };
class BaseEventeryEventBehaviour : public virtual Locatable, public UsesContext {
public:
    enum class Run { New, Restored };

    const EventeryEventSettingId& EventId() const { return m_EventId; }
    eng::DateTime GetEndTime() const; // on the event's clock
    eng::DateTime GetEndDateLocal() const; // the same moment, for timers
    eng::DateTime Now() const; // on the event's clock
    /// A play goes on: the event stays until that is over.
    bool IsActive() const { return m_Plays > 0; }

    /// The player wants to play; ends with the play.
    eng::Task<> PlayClick();
    /// After each change of the saved data: they reach the disk at the frame's end, with all else that
    /// changed.
    void Save();

    // --- what lists of events show of it
    virtual std::string GetFact() const { return ""; } // "Floor 12"
    virtual EventNews GetNews() const { return EventNews::None; }

    eng::Notice<> Changed; // what screens show of it
    eng::Notice<> Ended;

protected:
    // All other services have started.
    virtual void OnStart(Run run) { static_cast<void>(run); }
    virtual bool OnUpdate() { return false; } // about once a second; whether screens show something new
    virtual void OnEnd() { } // a run that was started here
    virtual void OnEnded() { } // once a run, also when its time passed while the game was closed
    virtual bool KeepDataAfterEnd() const { return false; } // for the next run
    virtual eng::Task<> OnPlayClick() { return eng::finished(); }
    virtual void LoadData(EventeryEventUserData& saved) { static_cast<void>(saved); }

    void SetEndTime(eng::DateTime endTime);

private:
    friend class EventeryService;
    void Create(IContext& context, const EventeryEventSettingId& event);
    void Start(Run run);
    bool CheckEnd(); // whether its time is over; what ends with it is done at the first such answer
    void Update();
    void EndPlay() { --m_Plays; }
    EventeryEventUserData& Saved() const { return *m_UserData->Find(m_EventId); }

    EventeryEventSettingId m_EventId;
    EventeryUserData* m_UserData = nullptr;
    bool m_Started = false;
    int m_Plays = 0;
};

/// One with settings of its own class, and with data that last as long as the run.
template <class SettingClass, class DataClass, class Base = BaseEventeryEventBehaviour>
class EventBehaviour : public Base {
public:
    const SettingClass& Setting() const { return dynamic_cast<const SettingClass&>(*this->EventId()); }
    DataClass& Data() const { return *m_Data; }

protected:
    void LoadData(EventeryEventUserData& saved) final { m_Data = saved.LoadData<DataClass>(); }

private:
    std::shared_ptr<DataClass> m_Data;
};

} // namespace Corvane
