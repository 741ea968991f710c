#pragma once

#include "core/Locatable.h"
#include "engine/objects/Callback.h"

namespace Corvane {

/// How far a load is, for the scene that covers it: it finds it in the data that it is opened with.
class ILoadingOperation : public virtual Locatable {
public:
    virtual float GetProgress() const = 0; // 0..1
    eng::Notice<float> ProgressChanged;
};

class LoadingOperation final : public ILoadingOperation {
public:
    float GetProgress() const override { return m_Progress; }
    void SetProgress(float progress)
    {
        m_Progress = progress;
        ProgressChanged.tell(progress);
    }

private:
    float m_Progress = 0;
};

} // namespace Corvane
