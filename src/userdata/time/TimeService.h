#pragma once

#include "cloud/connectivity/IConnectivity.h"
#include "core/Lifecycle.h"
#include "core/Retry.h"
#include "framework/IGameState.h"
#include "userdata/IUser.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

class ICrashService;
class ITimeServer;
class TimeProviderData;
class TimeServiceSetting;

/// Believes the first server that can be right; without any it goes on from where it stood.
class TimeService final : public ITimeService,
                          public IInitializeWithContext,
                          public IBeforeServiceStartAsync,
                          public ISlowUpdate,
                          public ISceneState,
                          public IGameplayState,
                          public IUserSerialization {
public:
    TimeService();
    void Initialize(IContext& context) override;
    eng::Task<> OnBeforeStart(IContext& context) override;

    bool HasServerTime() const { return m_HasServerTime; } // else it may stand far behind
    /// Asks the servers at once, for whoever mustn't go by an old clock. Ends soon, whether they answer or
    /// not.
    eng::Task<> AskUnlessKnown();
    eng::DateTime UtcNow() const override;
    eng::TimeSpan TimeZoneOffset() const override;
    eng::TimeSpan TimeSinceStartUp() const override;
    eng::DateTime FirstStartTimeUtc() const override;
    void SetServerTimeUtc(eng::DateTime serverTimeUtc) override;
    std::string GetLocalizedTime(eng::TimeSpan timeSpan, bool useSeconds, int addSecondsUnder) const override;

private:
    using ServerTime = std::optional<eng::DateTime>;

    void OnSlowUpdate(float time) override;
    void SceneActivated(IScene& scene, const DependencyLocator& dataDelivery) override;
    void ChangeGameplayState(bool gameplayRunning) override { m_GameplayRunning = gameplayRunning; }
    void OnBeforeSerialize() override;

    void OnConnection(OnlineStatus status);
    eng::Task<ServerTime> AskServers();
    eng::Task<ServerTime> AskForStart(); // when the program started, by their clock
    void AskAgain();
    eng::Task<> TakeLateAnswer();
    void Synchronise(const ServerTime& start);
    void CatchUp(eng::DateTime start);
    void Play();
    void CountInGameTime();
    void ReportIfTooEarly() const;

    ICrashService* m_CrashService = nullptr;
    std::vector<ITimeServer*> m_Servers;
    TimeProviderData* m_TimeUserData = nullptr;
    const TimeServiceSetting* m_TimeServiceSetting = nullptr;
    eng::Task<ServerTime> m_GetTimeTask;
    double m_AskedAt = 0; // real seconds since the program started
    RetryPause m_AskPause;

    bool m_Initialized = false;
    bool m_HasServerTime = false;
    bool m_GameplayRunning = false;
    eng::DateTime m_AppStartServerTime; // the trusted time at which the program started
    double m_Played = 0; // seconds that aren't in the saved game yet
    double m_PlayedUntil = 0; // real seconds since the program started
};

} // namespace Corvane
