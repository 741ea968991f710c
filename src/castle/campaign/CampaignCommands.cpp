#include "castle/campaign/CampaignNews.h"
#include "framework/commands/CommandSetting.h"

// What the hub shows by itself when the player comes back from a run.
namespace Corvane {

namespace {

/// Lets the map show some news while the campaign has it.
class CampaignCommand final : public Command {
public:
    using HasNews = bool (*)(const CampaignNews& news);
    using Show = eng::Task<> (*)(CampaignNews& news);
    CampaignCommand(const BaseCommandSetup& setup, HasNews hasNews, Show show)
        : Command(setup)
        , m_HasNews(hasNews)
        , m_Show(show)
    {
    }

private:
    bool IsNeeded() const override { return m_HasNews(Service<CampaignNews>()); }
    eng::Task<> OnExecuteAsync() override { return m_Show(Service<CampaignNews>()); }

    HasNews m_HasNews;
    Show m_Show;
};

class ScrollToNextStageCommandSetting final : public CommandSetting {
    DESCRIBED(ScrollToNextStageCommandSetting, CommandSetting)

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<CampaignCommand>(
            m_StartUpCmdSetup, [](const CampaignNews& news) { return news.HasStage(); },
            [](CampaignNews& news) { return news.ShowStage(); });
    }
};

class AnnounceStageRewardCommandSetting final : public CommandSetting {
    DESCRIBED(AnnounceStageRewardCommandSetting, CommandSetting)

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<CampaignCommand>(
            m_StartUpCmdSetup, [](const CampaignNews& news) { return news.HasChests(); },
            [](CampaignNews& news) { return news.ShowChests(); });
    }
};

class ScrollToNextActCommandSetting final : public CommandSetting {
    DESCRIBED(ScrollToNextActCommandSetting, CommandSetting)

    std::shared_ptr<Command> CreateEventCommand() const override
    {
        return std::make_shared<CampaignCommand>(
            m_StartUpCmdSetup, [](const CampaignNews& news) { return news.HasAct(); },
            [](CampaignNews& news) { return news.ShowAct(); });
    }
};

} // namespace

} // namespace Corvane
