#pragma once

#include "engine/objects/Object.h"
#include "engine/types/ValueType.h"

#include <concepts>
#include <memory>
#include <optional>
#include <string>
#include <typeindex>

namespace eng {

/// Names an asset in settings, templates and saved modules: its file's path below the asset folder without
/// the ending ("icons/coin"). Empty: nothing assigned. It loads nothing; whoever wants the asset calls
/// `load`.
class AssetAddress {
public:
    AssetAddress() = default;
    explicit AssetAddress(std::string_view text)
        : m_text(text)
    {
    }
    const std::string& text() const { return m_text; }
    bool isEmpty() const { return m_text.empty(); }
    bool operator==(const AssetAddress&) const = default;

private:
    std::string m_text;
};

/// An asset that a component shows or copies. A template loads it together with itself; every copy of the
/// component holds it. T may be a component class: then it's the one on the root of the template at that
/// address.
template <class T> class AssetRef : public AssetAddress {
public:
    using Asset = T;

    AssetRef() = default;
    explicit AssetRef(std::string_view address, std::shared_ptr<T> asset = {})
        : AssetAddress(address)
        , m_asset(std::move(asset))
    {
    }
    AssetRef(std::shared_ptr<T> asset) // one without an address, made by code
        : m_asset(std::move(asset))
    {
    }

    T* get() const { return m_asset.get(); } // none while it isn't loaded
    T* operator->() const { return m_asset.get(); }
    T& operator*() const { return *m_asset; }
    explicit operator bool() const { return m_asset != nullptr; }
    const std::shared_ptr<T>& share() const { return m_asset; }
    bool operator==(const AssetRef& other) const
    {
        return m_asset == other.m_asset && text() == other.text();
    }

private:
    std::shared_ptr<T> m_asset;
};

/// What to load for a T: the kind of asset, and how the T is found in it.
struct AssetRequest {
    std::type_index kind;
    void* (*part)(void* asset); // none when there is no T in it
};

template <class T> AssetRequest requestOf()
{
    if constexpr (std::is_base_of_v<Component, T>)
        return {typeid(Object), [](void* root) -> void* { return static_cast<Object*>(root)->get<T>(); }};
    else
        return {typeid(T), [](void* asset) { return asset; }};
}

/// How readers and checkers see addresses in described fields.
class AssetAddressValue : public TextValue {
public:
    using TextValue::TextValue;
    /// What a template loads with itself; none for plain addresses, which the game loads when it wants them.
    virtual std::optional<AssetRequest> request() const = 0;
    virtual void hold(void* value, const std::shared_ptr<void>& asset) const = 0; // the answer to `request`
};

template <class T> class AssetAddressValueOf final : public AssetAddressValue {
public:
    AssetAddressValueOf()
        : AssetAddressValue(Kind::Text)
    {
    }
    std::string get(const void* value) const override { return static_cast<const T*>(value)->text(); }
    void set(void* value, std::string_view text) const override
    {
        static_cast<Described&>(*static_cast<T*>(value)) = Described(text);
    }
    const std::type_info& type() const override { return typeid(T); }
    void copy(void* to, const void* from) const override
    {
        static_cast<Described&>(*static_cast<T*>(to)) = *static_cast<const T*>(from);
    }
    std::optional<AssetRequest> request() const override
    {
        if constexpr (IsReference)
            return requestOf<typename T::Asset>();
        else
            return {};
    }
    void hold(void* value, const std::shared_ptr<void>& asset) const override
    {
        if constexpr (IsReference) {
            auto* part = static_cast<typename T::Asset*>(requestOf<typename T::Asset>().part(asset.get()));
            T& reference = *static_cast<T*>(value);
            reference = T(reference.text(), std::shared_ptr<typename T::Asset>(asset, part));
        }
    }

private:
    static constexpr bool IsReference = requires { typename T::Asset; };
    /// A game class that adds loads of its own to an address keeps them to itself.
    using Described = std::conditional_t<IsReference, T, AssetAddress>;
};

template <std::derived_from<AssetAddress> T> const ValueType& describeValue(T*)
{
    static const AssetAddressValueOf<T> type;
    return type;
}

} // namespace eng
