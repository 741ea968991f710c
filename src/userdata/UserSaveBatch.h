#pragma once

#include "userdata/DataModule.h"

#include <memory>

namespace Corvane {

/// Makes one save of many: while a scope is open, saves are only remembered, and the end of the outermost one
/// saves once, forced if any of them was.
class UserSaveBatch {
public:
    explicit UserSaveBatch(IUserSave& userSave)
        : m_UserSave(userSave)
    {
    }

    class [[nodiscard]] Scope {
    public:
        explicit Scope(UserSaveBatch& owner)
            : m_Owner(&owner)
        {
            ++owner.m_Depth;
        }
        Scope(Scope&& other) noexcept
            : m_Owner(std::exchange(other.m_Owner, nullptr))
        {
        }
        ~Scope() { End(); }
        void End()
        {
            if (m_Owner)
                std::exchange(m_Owner, nullptr)->EndScope();
        }

    private:
        UserSaveBatch* m_Owner;
    };

    /// False when no scope is open: save now.
    bool TryDefer(bool forced)
    {
        if (m_Depth == 0)
            return false;
        m_Requested = true;
        m_Forced |= forced;
        return true;
    }

private:
    void EndScope()
    {
        if (--m_Depth > 0 || !m_Requested)
            return;
        m_Requested = false;
        m_UserSave.Save(std::exchange(m_Forced, false));
    }

    IUserSave& m_UserSave;
    int m_Depth = 0;
    bool m_Requested = false;
    bool m_Forced = false;
};

class IUserSaveBatch : public virtual Locatable {
public:
    virtual UserSaveBatch::Scope DeferSaves() = 0;
};

} // namespace Corvane
