#include "engine/tasks/Wait.h"
#include "framework/RegisterService.h"
#include "ui/dialogs/IDialogService.h"

namespace Corvane {
namespace {

class DialogService final : public IDialogService {
    eng::Task<> StartAction(std::string name, std::function<eng::Task<>()> show) override
    {
        return m_Last = Run(m_Last, std::move(name), std::move(show));
    }

    static eng::Task<> Run(eng::Task<> before, std::string name, std::function<eng::Task<>()> show)
    {
        if (before.pending())
            co_await eng::until([before] { return !before.pending(); });
        eng::logInfo("[DialogQueue] Starting " + name);
        try {
            co_await show();
        } catch (...) {
            eng::logWarning("[DialogQueue] Failed " + name + "; the error is returned to its caller.");
            throw;
        }
        eng::logInfo("[DialogQueue] Completed " + name);
    }

    eng::Task<> m_Last;
};

const RegisterService<DialogService> Registered;

} // namespace
} // namespace Corvane
