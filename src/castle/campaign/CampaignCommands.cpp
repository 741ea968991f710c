#include "castle/campaign/CampaignNews.h"
#include "framework/commands/CommandSetting.h"

// What the hub shows by itself when the player comes back from a run.
namespace Corvane {

namespace {

/// Holds while the campaign has that news, if the designers' own condition agrees.
class HasNews final : public Condition {
public:
    using News = bool (*)(const CampaignNews& news);
    HasNews(News news, Condition* also)
        : m_News(news)
        , m_Also(also)
    {
    }

private:
    void OnGameContexts(IContext& context) override
    {
        m_CampaignNews = context.Services().Require<CampaignNews>();
        if (m_Also)
            m_Also->SetContexts(context);
    }
    void OnPrepare() override
    {
        if (m_Also)
            m_Also->Prepare();
    }
    bool OnIsTrue() const override { return m_News(*m_CampaignNews) && (!m_Also || m_Also->IsTrue()); }

    News m_News;
    Condition* m_Also;
    CampaignNews* m_CampaignNews = nullptr;
};

/// Lets the map show the news.
class CampaignCommand final : public Command {
public:
    using Show = eng::Task<> (*)(CampaignNews& news);
    CampaignCommand(const BaseCommandSetup& setup, HasNews::News news, Show show)
        : Command(setup)
        , m_HasNews(news, Condition)
        , m_Show(show)
    {
        Condition = &m_HasNews;
    }

private:
    void OnGameContexts(IContext& context) override
    {
        m_CampaignNews = context.Services().Require<CampaignNews>();
    }
    eng::Task<> OnExecuteAsync() override { return m_Show(*m_CampaignNews); }

    HasNews m_HasNews;
    Show m_Show;
    CampaignNews* m_CampaignNews = nullptr;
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
