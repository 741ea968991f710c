#include "quests/awards/AchievementUserData.h"

namespace Corvane {

bool Award::SetProgress(int progress)
{
    if (progress <= D.y || IsCompleted())
        return false;
    D.y = progress;
    return true;
}

int64_t Award::NextValue() const
{
    return int64_t(Tier().Goal) * (A->IsOneTime ? 1 : int64_t(D.w) + 1);
}

eng::Int2 Award::GetCurrentProgress() const
{
    const int goal = Tier().Goal;
    if (!A->Counts->IsMeasured())
        return {D.y - D.z, goal};
    return {A->IsOneTime ? D.y : D.y - goal * D.w, goal};
}

bool Award::HasRewardToClaim() const
{
    if (IsCompleted() || D.y <= 0 || Tier().Goal <= 0 || Tier().Rewards.empty())
        return false;
    return A->Counts->IsMeasured() ? D.y >= NextValue() && D.z < D.y : D.y - D.z >= Tier().Goal;
}

void Award::CountClaim()
{
    D.z = A->Counts->IsMeasured() ? static_cast<int>(NextValue()) : D.z + Tier().Goal;
    if (D.x + 1 < static_cast<int>(A->Tiers.size()))
        D.x += 1;
    else
        D.w += 1;
}

} // namespace Corvane
