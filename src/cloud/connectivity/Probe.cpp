#include "cloud/connectivity/Probe.h"

#include "engine/data/Random.h"
#include "engine/tasks/Join.h"
#include "engine/web/Web.h"

namespace Corvane {

namespace {

/// What those who ask share. It ends when the last of them does.
struct Race {
    std::vector<std::string> Urls;
    Probe How;
    size_t Next = 0;
    size_t Failures = 0;
    eng::Promise<bool> Result{};
    eng::CancelSource End{};
};

/// Asks one after the other until there is a result.
eng::Task<> Run(std::shared_ptr<Race> race)
{
    while (race->Next < race->Urls.size() && race->Result.isPending()) {
        eng::WebRequest request{.url = race->Urls[race->Next++],
            .method = race->How.Method,
            .timeout = race->How.Timeout,
            .redirects = 0};
        const eng::WebAnswer answer
            = co_await eng::Web::current().send(std::move(request), race->End.token());
        if (answer.isSuccess())
            race->Result.succeed(true);
        else if (++race->Failures == race->Urls.size())
            race->Result.succeed(false);
    }
}

} // namespace

eng::Task<bool> AnyAnswers(std::vector<std::string> urls, Probe probe, eng::CancelToken token)
{
    if (urls.empty())
        co_return false;
    eng::StrongRandom().shuffle(urls);
    const auto race = std::make_shared<Race>(std::move(urls), std::move(probe));
    struct Finish {
        const std::shared_ptr<Race>& Race;
        ~Finish() { Race->End.cancel(); }
    } finish{race};
    for (size_t i = 0; i < std::min(race->How.AtOnce, race->Urls.size()); ++i)
        eng::detach(Run(race));
    co_return co_await eng::attach(race->Result.task(), std::move(token));
}

} // namespace Corvane
