#pragma once

#include "core/Count.h"
#include "core/Deadline.h"
#include "quests/IUserLevelData.h"
#include "userdata/DataModule.h"

namespace Corvane {

/// The app version that the player last used.
class IGameVersion : public virtual Locatable {
public:
    virtual eng::Int3 GetVersion() const = 0;
    virtual int GetBuildVersion() const = 0;
};

/// The jeweller's crystal. Times are UTC.
struct RefineCrystal {
    Deadline Next; // when there is a new one
    bool IsReady = false; // it waits for the player
    int ChargesLeft = 0; // how often it may still be had before its time
    Deadline ChargesNext; // when they are full again
};

/// A window of time in which friends may be invited for a reward. Times are local.
struct FriendInviteWindow {
    eng::DateTime Start;
    Deadline End;
    bool IsRewardClaimed = false;
};

/// The VIP status, in local days: its last one, and the last one whose reward was taken.
struct VipStatusDays {
    eng::DateTime End, Consumed;
};

// Saved games hold these two as vectors.

struct LevelNumbers {
    DESCRIBED(LevelNumbers)
    FIELD(Count, Level, eng::storedAs("x")) = 0;
    FIELD(Count, Announced, eng::storedAs("y")) = 0; // the last one
};

struct FeelStrengths { // 0 to 1
    DESCRIBED(FeelStrengths)
    FIELD(float, CameraShake, eng::storedAs("x")) = 0.5f;
    FIELD(float, Haptics, eng::storedAs("y")) = 1;
};

/// What is saved of the player and has no module of its own: options, counters, the level, a few timers.
/// Setters mark it dirty and don't save.
class CommonData final : public DataModule, public IGameVersion, public IUserLevelData {
    DESCRIBED(CommonData, DataModule)
    FIELD(bool, m_PrivacyPolicySeen) = false;
    FIELD(bool, m_MusicEnabled) = true; // of old saves: only fills an unset volume
    FIELD(bool, m_SoundEnabled) = true;
    FIELD(bool, m_CharacterSet) = false;
    FIELD(float, m_SoundVolume) = VolumeNotSet;
    FIELD(float, m_MusicVolume) = VolumeNotSet;
    FIELD(eng::Int4, m_AppVersion, eng::storedAs("m_V")) { 0 }; // three numbers and the build
    FIELD(Count, m_RateUsApp) = 0;
    FIELD(Count, m_MatchCount) = 0;
    FIELD(Count, m_MatchCountInSession) = 0;
    FIELD(Count, m_SessionCount) = 0;
    FIELD(bool, m_LastMatchWin) = false;
    FIELD(eng::TimeSpan, m_GameplayTime);
    FIELD(int, m_QuickPlayNumber) = 0; // this and the next one are only kept
    FIELD(int, m_CharSet) = 0;
    FIELD(LevelNumbers, m_UserLevel);
    FIELD(eng::DateTime, m_EndDate); // of VIP
    FIELD(eng::DateTime, m_VipConsumed);
    FIELD(int, m_IsInviteRewardClaimed, eng::storedAs("m_FIRC")) = 0; // 1: yes
    FIELD(Deadline, m_InvitesEnd, eng::storedAs("m_LFIR")); // of friends
    FIELD(eng::DateTime, m_InvitesStart, eng::storedAs("m_LFIS"));
    FIELD(Deadline, m_NextEnergy, eng::storedAs("m_EN"));
    FIELD(Deadline, m_RefineCrystalNext);
    FIELD(Deadline, m_RefineCrystalFinishNowNext);
    FIELD(int, m_RefineChargesLeft) = 0;
    FIELD(bool, m_CrystalReadyToClaim) = false;
    FIELD(bool, m_PlayerSnapshotSent) = false;
    FIELD(bool, m_CannonControllEnabled) = false;
    FIELD(FeelStrengths, m_Feel, eng::storedAs("m_FeelData"));

public:
    SavedSlot Slot() const override { return {"Common", 1}; }

    float GetMusicState() const { return Volume(m_MusicVolume, m_MusicEnabled); }
    float GetSoundState() const { return Volume(m_SoundVolume, m_SoundEnabled); }
    void SetMusicState(float volume) { Set(m_MusicVolume, volume); }
    void SetSoundState(float volume) { Set(m_SoundVolume, volume); }
    float GetCameraShakeGlobalIntensity() const { return m_Feel.CameraShake; }
    void SetCameraShakeGlobalIntensity(float intensity) { Set(m_Feel.CameraShake, intensity); }
    float GetHapticFeedbackGlobalIntensity() const { return m_Feel.Haptics; }
    void SetHapticFeedbackGlobalIntensity(float intensity) { Set(m_Feel.Haptics, intensity); }

    bool GetSeenPrivacyPolicy() const { return m_PrivacyPolicySeen; }
    void SetSeenPrivacyPolicy() { Set(m_PrivacyPolicySeen, true); }
    bool IsPlayerSnapshotSent() const { return m_PlayerSnapshotSent; }
    void SetPlayerSnapshotSent() { Set(m_PlayerSnapshotSent, true); }
    bool GetCharacterStatus() const { return m_CharacterSet; }
    void SetCharSet() { Set(m_CharacterSet, true); }

    eng::Int3 GetVersion() const override { return {m_AppVersion.x, m_AppVersion.y, m_AppVersion.z}; }
    int GetBuildVersion() const override { return m_AppVersion.w; }
    void SetVersion(eng::Int4 version) { Set(m_AppVersion, version); }

    int GetRateUsCount() const { return m_RateUsApp; }
    void RateUsCalled(bool like) { Set(m_RateUsApp, m_RateUsApp + (like ? 2 : 1)); }

    void NewSession();
    void MatchFinished(bool playerWin);
    int GetMatchCount() const { return m_MatchCount; }
    int GetMatchCountInSession() const { return m_MatchCountInSession; }
    int GetSessionCount() const { return m_SessionCount; }
    bool GetMatchWin() const { return m_LastMatchWin; }
    double GetGameplayTime() const { return m_GameplayTime.totalSeconds(); }
    void AddGameplayTime(eng::TimeSpan time) { Set(m_GameplayTime, m_GameplayTime + time); }

    int GetLevel() const override { return m_UserLevel.Level; }
    void SetLevel(int level) override { Set(m_UserLevel.Level, level); }
    bool HasLevelToAnnounce() const override { return m_UserLevel.Announced < m_UserLevel.Level; }
    int GetLastAnnouncedLevel() const override { return m_UserLevel.Announced; }
    void SetLevelAsAnnounced(int level) override { Set(m_UserLevel.Announced, level); }

    Deadline GetEnergyTimer() const { return m_NextEnergy; }
    void SetEnergyTimer(eng::DateTime nextIncrementTime) { Set(m_NextEnergy, nextIncrementTime); }

    VipStatusDays GetVipStatus() const { return {m_EndDate, m_VipConsumed}; }
    void SetVipStatus(const VipStatusDays& days)
    {
        m_EndDate = days.End;
        Set(m_VipConsumed, days.Consumed);
    }
    FriendInviteWindow GetFriendInvite() const
    {
        return {m_InvitesStart, m_InvitesEnd, m_IsInviteRewardClaimed == 1};
    }
    void SetFriendInvite(const FriendInviteWindow& window)
    {
        m_InvitesStart = window.Start;
        m_InvitesEnd = window.End;
        Set(m_IsInviteRewardClaimed, window.IsRewardClaimed ? 1 : 0);
    }

    RefineCrystal GetRefineCrystal() const
    {
        return {
            m_RefineCrystalNext, m_CrystalReadyToClaim, m_RefineChargesLeft, m_RefineCrystalFinishNowNext};
    }
    void SetRefineCrystal(const RefineCrystal& crystal)
    {
        m_RefineCrystalNext = crystal.Next;
        m_CrystalReadyToClaim = crystal.IsReady;
        m_RefineChargesLeft = crystal.ChargesLeft;
        Set(m_RefineCrystalFinishNowNext, crystal.ChargesNext);
    }

    bool IsCannonEnabled() const { return m_CannonControllEnabled; }
    void SetCannonControlEnabled(bool enabled) { Set(m_CannonControllEnabled, enabled); }

private:
    static constexpr float VolumeNotSet = -2;
    static float Volume(float stored, bool oldSwitch)
    {
        return stored < -1.1f ? (oldSwitch ? 1.f : 0.f) : stored;
    }

    template <class Value> const Value& Set(Value& field, const std::type_identity_t<Value>& value)
    {
        MarkAsDirty();
        return field = value;
    }
};

} // namespace Corvane
