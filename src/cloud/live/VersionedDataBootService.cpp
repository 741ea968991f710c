/*
 * Starts the download of live data, holds up the game's start for a short while, and patches
 * settings as they load. The two meet in the manager: the first setting to load takes whatever
 * layers are active at that moment, whether the download has ended or not. Data that come later
 * wait for another load of the settings. After the first load one report tells what was applied
 * and what went wrong.
 */
#include "cloud/CloudApp.h"
#include "cloud/config/IRemoteConfigService.h"
#include "cloud/live/LiveDataTrial.h"
#include "cloud/live/VersionedDataManager.h"
#include "core/FeatureFlag.h"
#include "core/Lifecycle.h"
#include "device/BuilderData.h"
#include "engine/tasks/Wait.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "platform/IAnalyticService.h"
#include "settings/LocalServices.h"
#include "settings/SettingsManager.h"

namespace Corvane {
namespace {

constexpr double DownloadBudget = 5; // real seconds by which live data may hold up the start
constexpr size_t MaxValueLength = 100, MostExperimentValues = 10; // of what is reported

/// Hidden when this device has a key for it: nobody then reads of a coming event before its day.
std::unique_ptr<IDataStorage> OpenStorage(const CloudApp& app, const std::string& folder)
{
    // With none of the three values set, files are stored plainly. With some of them set but a
    // wrong length, data go to memory instead, so that nothing meant to be hidden is written in
    // the open.
    auto files = std::make_unique<FileStorage>(folder);
    if (app.CacheSalt.empty() && app.CacheKey.empty() && app.CacheVector.empty())
        return files;
    constexpr size_t KeySize = 8;
    if (app.CacheKey.size() != KeySize || app.CacheVector.size() != KeySize) {
        eng::logError(std::string(LocalServicesFile)
            + ": CacheKey and CacheVector need 8 characters each. Live data aren't kept on this device");
        return std::make_unique<MemoryStorage>();
    }
    return std::make_unique<CryptoStorage>(std::move(files), app.CacheSalt, app.CacheKey, app.CacheVector);
}

/// Lets live data change the settings while they load. A payload that can't be used is left out.
class VersionedDataBootService final : public IInitializeWithContextAsync, public UsesContext {
public:
    eng::Task<> InitializeAsync(IContext&) override
    {
        const CloudApp app = CloudApp::Load();
        if (!FeatureFlag::IsOn("versioned_data") || !app.Exists()) {
            eng::logInfo("[VD] live data is off: settings keep the values of "
                + BuilderData::GetInstance().DescribeSource());
            co_return;
        }
        // The host becomes part of the folder, so that changelist 7 of one database isn't taken
        // for changelist 7 on another host.
        const std::string host = app.DatabaseUrl.substr(app.DatabaseUrl.find("://") + 3);
        m_Manager.emplace(CloudEnvironmentConfig{.ServiceUri = app.DatabaseUrl,
                              .RootPath = FirebaseCloudService::RootPath,
                              .AppVersion = BuilderData::GetInstance().GetVersionText()},
            OpenStorage(app, "VDM/" + host.substr(0, host.find('/')) + "/" + FirebaseCloudService::RootPath),
            Services().Get<IRemoteConfigService>(), [this](const std::string& problem) { Warn(problem); });
        // The manager must exist by now, since both handlers use it. They are subscribed before
        // the first wait, so that settings are patched from the data on the device even if the
        // download is slow.
        m_Patching
            = SettingsManager::BeforeInitialize().subscribe({this, &VersionedDataBootService::PatchSetting});
        m_Finishing
            = SettingsManager::BeforeOnStart().subscribe({this, &VersionedDataBootService::FinishPatching});
        // Kept in a member, as the download goes on after the wait below has given up.
        m_Running = Download();
        const double end = eng::sinceStart() + DownloadBudget;
        // Whichever comes first ends the wait: the download is over, well or not, the budget is
        // spent, or there is no net.
        co_await eng::until([this, end] {
            return !m_Running.pending() || eng::sinceStart() >= end || !eng::Web::current().isReachable();
        });
    }
    void DeInitializeAsync() override
    {
        m_Patching = {};
        m_Finishing = {};
    }

private:
    eng::Task<> Download()
    {
        // The wait looks only at whether the task is pending, so an error would go unseen if it
        // left this method. After a failure the layers that were active before are still used.
        try {
            co_await eng::nextFrame(); // the remote configuration is initialised after this service
            const auto outcome = co_await m_Manager->DownloadAndActivate();
            m_Download = outcome == VersionedDataManager::Outcome::New ? "new" : "same";
            eng::logInfo("[VD] the download has ended: " + m_Download);
        } catch (const std::exception& error) {
            m_Download = "failed";
            Warn("Download incomplete, the active data stays: " + std::string(error.what()));
        }
    }

    void PatchSetting(SettingObject& setting)
    {
        // Done as late as possible, at the first setting, to give the download the most time.
        if (!m_Patcher)
            StartPatching();
        m_Patcher->Patch(setting);
        // Comes after the patch, so that what it sets has the last word over live data.
        ApplyLocalService(setting.GetPath(), setting);
    }
    void FinishPatching()
    {
        // Needed when no setting came by: finishing and reporting still want a patcher.
        if (!m_Patcher)
            StartPatching();
        m_Patcher->Finish();
        ReportApplied(m_Patcher->Patched());
        // The next load then builds a new one from the layers active at that time.
        m_Patcher.reset();
    }

    void StartPatching()
    {
        // Both are copied now because the download may end while settings load, and the report
        // must tell what was really used. There is no wait between here and the reading of the
        // payloads, so layers and payloads belong together.
        m_AppliedDownload = m_Download;
        m_Applied = m_Manager->ActiveLayers();
        // MayBeUsed reads m_Applied and may clear it, so it has to follow the line above.
        m_Patcher.emplace(MayBeUsed() ? m_Manager->GetActivePayloads() : SettingsLoadPatcher::Payloads(),
            [this](SettingsLoadPatcher::Problem kind, const std::string& problem) {
                if (kind == SettingsLoadPatcher::Problem::Broken)
                    Complain(problem);
                else
                    Warn(problem);
            });
    }

    std::string DescribeLayers() const
    {
        std::string text;
        for (const DataLayer& layer : m_Applied)
            text += layer.Id.Key() + "@" + std::to_string(layer.Id.Changelist) + " ";
        return text;
    }
    bool MayBeUsed()
    {
        // Without layers the trial isn't begun: a start that fails on the game's own settings must
        // not be blamed on live data.
        if (m_Applied.empty())
            return false;
        // The text, such as "base@12 summer/b@7 ", is how the trial recognises the same data at
        // the next start. One changed number makes it a new trial.
        if (Service<LiveDataTrial>().Begin(DescribeLayers()))
            return true;
        Complain("the game doesn't start with " + DescribeLayers() + ": settings keep their own values");
        // The report then shows changelist 0 and no experiments, which is what the player has.
        m_Applied.clear();
        return false;
    }

    void Warn(const std::string& problem)
    {
        eng::logWarning("[VD] " + problem);
        // A warning is kept only while nothing else has been told. A first error replaces it, and
        // later problems just raise the counts.
        if (m_Warnings++ == 0 && m_Errors == 0)
            m_Issue = problem.substr(0, MaxValueLength);
    }
    void Complain(const std::string& problem) // the makers must mend what they have published
    {
        eng::logError("[VD] " + problem);
        if (m_Errors++ == 0)
            m_Issue = problem.substr(0, MaxValueLength);
    }

    /// "summer:b@7,winter:control", in as many values as it takes.
    std::vector<std::string> DescribeExperiments() const
    {
        std::vector<std::string> values;
        for (const DataLayer& layer : m_Applied) {
            const LayerId& id = layer.Id;
            if (id.IsBase())
                continue;
            const std::string changelist = id.IsControl() ? "" : "@" + std::to_string(id.Changelist);
            const std::string entry
                = (id.Experiment + ":" + id.Variant + changelist).substr(0, MaxValueLength);
            // The 1 is for the comma: 60 characters and an entry of 39 make 100 and share a value,
            // while an entry of 40 starts the next one. When ten values are full, the remaining
            // experiments are left out.
            if (!values.empty() && values.back().size() + 1 + entry.size() <= MaxValueLength)
                values.back() += "," + entry;
            else if (values.size() < MostExperimentValues)
                values.push_back(entry);
            else
                return values;
        }
        return values;
    }

    /// Once: a second load of the settings is nothing that players do.
    void ReportApplied(int objects)
    {
        if (std::exchange(m_WasReported, true))
            return;
        AnalyticEvent event{"vd_applied", {}};
        // Overlays can be active with no released base, so the first layer isn't necessarily the
        // base.
        const bool hasBase = !m_Applied.empty() && m_Applied.front().Id.IsBase();
        event.Parameters
            = {{"cl", int64_t(hasBase ? m_Applied.front().Id.Changelist : 0)}, {"dl", m_AppliedDownload},
                {"obj", int64_t(objects)}, {"err", int64_t(m_Errors)}, {"warn", int64_t(m_Warnings)}};
        const std::vector<std::string> experiments = DescribeExperiments();
        // The names run "exp", "exp2", "exp3".
        for (size_t i = 0; i < experiments.size(); ++i)
            event.Parameters.emplace_back("exp" + (i == 0 ? "" : std::to_string(i + 1)), experiments[i]);
        if (!m_Issue.empty())
            event.Parameters.emplace_back("issue", m_Issue);
        if (auto* analytics = Services().Get<IAnalyticService>())
            analytics->LogEvent(AnalyticModuleType::Game, event);
        eng::logInfo("[VD] " + BuilderData::GetInstance().DescribeSource()
            + ", live data: " + (m_Applied.empty() ? "none" : DescribeLayers()) + ", "
            + std::to_string(objects) + " settings changed, download " + m_AppliedDownload);
    }

    std::optional<VersionedDataManager> m_Manager;
    std::optional<SettingsLoadPatcher> m_Patcher; // while settings load
    eng::Subscription m_Patching, m_Finishing;
    eng::Task<> m_Running;
    // "late" stands until the download has ended, so it is reported when settings load before
    // that.
    std::string m_Download = "late", m_AppliedDownload;
    DataLayers m_Applied;
    int m_Errors = 0, m_Warnings = 0;
    std::string m_Issue; // the first error, or else the first warning
    bool m_WasReported = false;
};

const RegisterService<VersionedDataBootService> Registered;

} // namespace
} // namespace Corvane
