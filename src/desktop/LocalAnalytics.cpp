#include "ads/analytics/IAnalyticModule.h"
#include "core/Lifecycle.h"
#include "engine/data/Files.h"
#include "engine/data/Format.h"
#include "engine/data/Json.h"
#include "framework/RegisterService.h"

namespace Corvane {
namespace {

std::string TextOf(const AnalyticEvent::Value& value)
{
    if (const auto* text = std::get_if<std::string>(&value))
        return *text;
    if (const auto* number = std::get_if<int64_t>(&value))
        return std::to_string(*number);
    return eng::format("{0:0.##}", std::get<double>(value));
}

/// Stands in for the services that collect events: they stay on this device, those of the last run in a file.
class LocalAnalytics : public IAnalyticModule, public ISlowUpdate {
protected:
    LocalAnalytics(std::string name, AnalyticModuleType type)
        : m_Name(std::move(name))
        , m_Type(type)
    {
    }

    void LogEvent(const AnalyticEvent& event) override
    {
        std::string line = event.Name;
        for (const auto& [name, value] : event.Parameters)
            line += " " + name + "=" + TextOf(value);
        Write(line);
    }

private:
    static constexpr size_t MostBytes = 1 << 18;

    AnalyticModuleType GetModuleType() const override { return m_Type; }
    void SetUserProperty(std::string_view name, std::string_view value) override
    {
        Write("player " + std::string(name) + "=" + std::string(value));
    }
    void Write(const std::string& line)
    {
        eng::logInfo(m_Name + ": " + line);
        if (m_Lines.size() + line.size() > MostBytes)
            m_Lines.erase(0, m_Lines.find('\n', MostBytes / 2) + 1);
        m_Lines += line + "\n";
        m_HasChanged = true;
    }
    void Forget() override
    {
        m_Lines.clear();
        m_HasChanged = false;
        eng::dataFiles().remove(FileName());
    }
    void OnSlowUpdate(float) override
    {
        if (std::exchange(m_HasChanged, false))
            eng::detach(eng::dataFiles().writeLater(FileName(), m_Lines));
    }
    std::string FileName() const { return m_Name + ".txt"; }

    const std::string m_Name;
    const AnalyticModuleType m_Type;
    std::string m_Lines;
    bool m_HasChanged = false;
};

class FirebaseAnalytic final : public LocalAnalytics {
public:
    FirebaseAnalytic()
        : LocalAnalytics("analytics", static_cast<AnalyticModuleType>(5)) // game and telemetry
    {
    }
};
class GameSingularAnalytic final : public LocalAnalytics {
public:
    GameSingularAnalytic()
        : LocalAnalytics("attribution", AnalyticModuleType::MMP)
    {
    }

private:
    void LogEvent(const AnalyticEvent& event) override // some have names of their own there
    {
        if (event.Name == "login")
            LocalAnalytics::LogEvent({"sng_login"});
        else if (event.Name == "level_up")
            LocalAnalytics::LogEvent(
                {"sng_level_achieved", {{"sng_attr_level", event.Parameters.at(0).second}}});
        else
            LocalAnalytics::LogEvent(event);
    }
};

const RegisterService<FirebaseAnalytic> Game;
const RegisterService<GameSingularAnalytic> Attribution;

} // namespace
} // namespace Corvane
