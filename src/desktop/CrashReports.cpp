#include "ads/IAdvertisementService.h"
#include "core/ICrashService.h"
#include "core/Lifecycle.h"
#include "core/LocalDataUtility.h"
#include "core/ServiceDiagnosticsSnapshot.h"
#include "core/TimeExtension.h"
#include "device/IPerformanceService.h"
#include "device/debug/ResourceAnalyzer.h"
#include "engine/data/Clock.h"
#include "engine/data/Files.h"
#include "engine/data/Format.h"
#include "engine/objects/Object.h"
#include "engine/tasks/Wait.h"
#include "framework/IGameState.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/sceneries/ScenerySetting.h"
#include "userdata/ICloud.h"

#include <malloc.h>
#include <set>

namespace Corvane {
namespace {

constexpr std::string_view ReportsKey = "CrashReports";
constexpr size_t MostReports = 50; // the oldest go

/// Writes every failure to the log, and keeps the latest with what was going on in a file of the player's.
/// The cloud takes reports only from its own libraries, which don't exist for desktops: this stands in for
/// them.
class CrashReports final : public ICrashService,
                           public IInitializeWithContext,
                           public IGameMemory,
                           public UsesContext {
public:
    void Initialize(IContext&) override { m_HasContext = true; }

    void LogService(const ServiceDiagnosticsSnapshot& snapshot) override
    {
        eng::Json report = Describe();
        report["service"] = snapshot.ServiceName;
        report["phase"] = snapshot.Phase;
        report["health"] = snapshot.Health;
        for (const auto& [name, value] : snapshot.State)
            report["state_" + name] = value;
        eng::logError("ServiceDiagnostics: " + snapshot.ServiceName + " snapshot: " + snapshot.ToString());
        Keep(std::move(report), "ServiceDiagnostics: " + snapshot.ServiceName);
    }

    void LogException(const std::exception_ptr& exception, std::string_view message, const eng::Thing* about,
        ExceptionBehaviour behaviour) override
    {
        if (eng::isCancelled(exception))
            return; // no failure: whoever waited isn't there any more
        std::string path = eng::path(about);
        if (eng::is<eng::Component>(about))
            path += "/" + eng::className(*about);
        const std::string place
            = (about ? path + " " : "") + std::string(message) + (message.empty() ? "" : " ");
        if (behaviour == ExceptionBehaviour::ThrowExceptionEverywhere)
            throw eng::Error(eng::ErrorKind::InvalidState, "CS_Exception: " + place, {exception});
        const std::string text = eng::describe(exception);
        eng::logError("CS_Exception: " + place + text);
        if (!IsNew(place + text))
            return;
        eng::Json report = Describe();
        if (!message.empty())
            report["Msg"] = message;
        if (about)
            report["Path"] = path;
        Keep(std::move(report), text);
    }

    void OnMemoryUsageChanged(MemoryUsage usage) override
    {
        m_LastMemoryUsage = usage;
        eng::logWarning("CrashService: Memory: " + std::string(eng::nameOf(usage)));
        if (usage >= MemoryUsage::High)
            if (auto* performance = Services().Get<IPerformanceService>())
                eng::detach(performance->CleanUpMemory(PerformanceDetails::High));
    }

private:
    /// What was going on. The player's own id is never among it, only that of the cloud.
    eng::Json Describe() const
    {
        const struct mallinfo2 memory = mallinfo2();
        eng::Json report = eng::Json::object();
        report["Time"] = TimeExtension::ToReadableStringShort(eng::TimeSpan::ofSeconds(eng::sinceStart()));
        report["MemAlloc"] = ResourceAnalyzer::GetSize(memory.uordblks + memory.hblkhd);
        report["MemReserved"] = ResourceAnalyzer::GetSize(memory.arena + memory.hblkhd);
        report["MemUnused"] = ResourceAnalyzer::GetSize(memory.fordblks);
        report["Mem"] = eng::nameOf(m_LastMemoryUsage);
        try {
            if (m_HasContext)
                AddPlace(report);
        } catch (...) { // whoever reports a failure goes on, whatever else fails
        }
        return report;
    }
    void AddPlace(eng::Json& report) const
    {
        const auto* users = Services().Get<IUserDatabaseProvider>();
        report["UID"] = users ? users->GetUserId() : "NoFireBaseId";
        const auto* ads = Services().Get<IAdvertisementService>();
        const AdOnScreen ad = ads ? ads->GetAdOnScreen() : AdOnScreen();
        report["AdsPlay"] = ads ? eng::nameOf(ad.Type) : "null";
        report["AdsPlugin"] = ad.Placement.empty() ? "null" : ad.Placement;
        std::string sceneries;
        if (const auto* service = Services().Get<ISceneryService>())
            for (const ScenerySettingId& scenery : service->GetSceneryStack())
                sceneries += (scenery.IsValid() ? scenery->GetName() : "null") + ">";
        report["Scenery"] = sceneries;
    }

    /// What fails in each frame is one report, and a run keeps no more different ones than the file does.
    bool IsNew(const std::string& failure)
    {
        return m_Known.size() < MostReports && m_Known.insert(failure).second;
    }
    /// Those of one frame are one write.
    void Keep(eng::Json report, const std::string& exception)
    {
        report["Exception"] = exception;
        report["At"] = eng::format("{0}", eng::now());
        m_New.push_back(std::move(report));
        if (m_New.size() == 1)
            eng::detach(Write());
    }
    eng::Task<> Write()
    {
        co_await eng::next(eng::FramePoint::End);
        std::vector<eng::Json> reports = std::exchange(m_New, {});
        if (eng::dataFiles().path().empty())
            co_return;
        const std::string file = std::string(ReportsKey) + ".json";
        eng::Json all = eng::Json::list();
        try {
            if (eng::dataFiles().exists(file))
                all = eng::Json::parse(eng::dataFiles().readText(file));
        } catch (const eng::Error&) { // half of an old list is worth less than the new reports
        }
        eng::Json::List& kept = all.items();
        kept.insert(kept.end(), reports.begin(), reports.end());
        if (kept.size() > MostReports)
            kept.erase(kept.begin(), kept.end() - MostReports);
        try {
            co_await eng::dataFiles().writeLater(file, all.toText(eng::JsonStyle::Indented));
        } catch (const eng::Error& error) { // no report of its own: that would have to be written too
            eng::logWarning("failures aren't kept: " + std::string(error.what()));
        }
    }

    std::vector<eng::Json> m_New;
    std::set<std::string> m_Known;
    MemoryUsage m_LastMemoryUsage = MemoryUsage::Unknown;
    bool m_HasContext = false;
};

const RegisterService<CrashReports> Registered;

} // namespace
} // namespace Corvane
