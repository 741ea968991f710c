#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/tasks/Cancel.h"
#include "engine/tasks/Waiters.h"

#include <string>

namespace eng {

enum class AssetState { Empty, Running, Loaded, Failed };

/// One user of an asset, shared by the copies of one `Asset`. The asset stays until the last user has gone or
/// released it, and longer if something still shows it.
class AssetUse final : private CancelListener {
public:
    AssetUse(std::string_view address, const AssetRequest& request, const CancelToken& token);
    ~AssetUse() { giveBack(); }

    AssetState state() const { return m_state; }
    const std::string& address() const { return m_address; }
    void* part() const { return m_part; }
    float progress() const { return m_state == AssetState::Running ? m_progress : 1; }
    const std::shared_ptr<void>& share() const { return m_asset; }
    void release();

    void wait(Waiter& waiter, std::coroutine_handle<> coroutine) { m_waiters.add(waiter, coroutine); }
    void throwUnlessLoaded() const;

    // --- by the loader; the second call of either changes nothing
    void succeed(std::shared_ptr<void> asset);
    void fail(const std::exception_ptr& failure);
    void advance(float progress) { m_progress = progress; }

private:
    void cancelled() override;
    void giveBack();

    std::string m_address;
    AssetRequest m_request;
    std::shared_ptr<void> m_asset;
    void* m_part = nullptr;
    float m_progress = 0;
    AssetState m_state = AssetState::Running;
    std::exception_ptr m_failure;
    Waiters m_waiters;
};

/// A load of an asset and, once it has ended, the asset. Keep it as long as you need the asset: when the last
/// copy goes, or after `release`, the asset is freed at the end of the frame, unless others use it. Copies of
/// templates hold what they show by themselves.
///
///     const Asset<Object> wolf = co_await load<Object>("templates/enemies/Wolf", life(*this));
///     copy(*wolf, parent);
template <class T> class Asset {
public:
    Asset() = default;
    explicit Asset(std::shared_ptr<AssetUse> use)
        : m_use(std::move(use))
    {
    }

    AssetState state() const { return m_use ? m_use->state() : AssetState::Empty; }
    std::string address() const { return m_use ? m_use->address() : ""; }
    float progress() const { return m_use ? m_use->progress() : 0; } // 0 to 1, where it ends
    T* get() const { return m_use ? static_cast<T*>(m_use->part()) : nullptr; } // none unless loaded
    explicit operator bool() const { return get() != nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const
    {
        requireUse().throwUnlessLoaded();
        return *get();
    }
    /// Outlives a release: for components that show the asset.
    AssetRef<T> reference() const
    {
        return AssetRef<T>(address(), get() ? std::shared_ptr<T>(m_use->share(), get()) : nullptr);
    }
    void release()
    {
        if (m_use)
            m_use->release();
    }

    /// Answers this handle once the asset is loaded, at once if it is. Throws "missing asset" or "cancelled".
    auto operator co_await() const
    {
        struct Awaiter {
            Asset asset;
            Waiter waiter{};
            bool await_ready() const { return asset.state() != AssetState::Running; }
            void await_suspend(std::coroutine_handle<> coroutine) { asset.m_use->wait(waiter, coroutine); }
            Asset await_resume() const
            {
                asset.requireUse().throwUnlessLoaded();
                return asset;
            }
        };
        return Awaiter{*this};
    }

private:
    AssetUse& requireUse() const
    {
        if (!m_use)
            throw Error(ErrorKind::InvalidState, "nothing was loaded into this handle");
        return *m_use;
    }
    std::shared_ptr<AssetUse> m_use;
};

std::shared_ptr<AssetUse> loadAsset(
    const AssetRequest& request, std::string_view address, const CancelToken& token);

/// Starts to load the asset, or joins those who use it already. T is the asset's class, or a component class:
/// then the one on the template's root. A cancelled token ends this wait and use, not the load of others.
template <class T> Asset<T> load(std::string_view address, const CancelToken& token = {})
{
    return Asset<T>(loadAsset(requestOf<T>(), address, token));
}
template <class T> Asset<T> load(const AssetAddress& address, const CancelToken& token = {})
{
    return load<T>(address.text(), token);
}

} // namespace eng
