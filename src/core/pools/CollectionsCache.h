#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>
#include <utility>
#include <vector>

namespace Corvane {

/// The idle lists of one kind of element.
class ICacheBehaviour {
public:
    virtual ~ICacheBehaviour() = default;
    virtual void Clear() = 0;
};

/// Sorts them by capacity: who asks for a few elements never takes away a list that has grown to hundreds.
template <class T> class ListCacheBehaviour final : public ICacheBehaviour {
public:
    std::vector<T> Get(int capacity);
    void Return(std::vector<T> list);
    void Clear() override { m_Cache.clear(); }

private:
    std::unordered_map<int, std::vector<std::vector<T>>> m_Cache; // by the size of their bucket
};

/// Lends out lists for a moment, so that what happens often makes none. Most want a ScratchList, which gives
/// itself back.
class CollectionsCache {
public:
    /// Empty, with room for so many at least, unless the list was a little smaller.
    template <class T> static std::vector<T> GetList(int capacity) { return Pool<T>().Get(capacity); }
    template <class T> static void ReturnList(std::vector<T> list) { Pool<T>().Return(std::move(list)); }
    static void ClearAll(); // gives the memory of all idle ones back

    static int BucketSize(int capacity); // a power of two, 8 at least

private:
    template <class T> static ListCacheBehaviour<T>& Pool();
    static std::unordered_map<std::type_index, std::unique_ptr<ICacheBehaviour>>& Pools();
};

/// A lent list for as long as this lives.
template <class T> class ScratchList {
public:
    explicit ScratchList(size_t capacity)
        : m_List(CollectionsCache::GetList<T>(static_cast<int>(capacity)))
    {
    }
    ScratchList(const ScratchList&) = delete;
    ScratchList& operator=(const ScratchList&) = delete;
    ~ScratchList() { CollectionsCache::ReturnList(std::move(m_List)); }

    std::vector<T>& operator*() { return m_List; }
    std::vector<T>* operator->() { return &m_List; }

private:
    std::vector<T> m_List;
};

template <class T> std::vector<T> ListCacheBehaviour<T>::Get(int capacity)
{
    const int size = CollectionsCache::BucketSize(capacity);
    std::vector<std::vector<T>>& idle = m_Cache[size];
    std::vector<T> list;
    if (idle.empty()) {
        list.reserve(static_cast<size_t>(size));
        return list;
    }
    list = std::move(idle.back());
    idle.pop_back();
    return list;
}

template <class T> void ListCacheBehaviour<T>::Return(std::vector<T> list)
{
    list.clear();
    const int size = CollectionsCache::BucketSize(static_cast<int>(list.capacity()));
    m_Cache[size].push_back(std::move(list));
}

template <class T> ListCacheBehaviour<T>& CollectionsCache::Pool()
{
    std::unique_ptr<ICacheBehaviour>& pool = Pools()[typeid(T)];
    if (!pool)
        pool = std::make_unique<ListCacheBehaviour<T>>();
    return static_cast<ListCacheBehaviour<T>&>(*pool);
}

} // namespace Corvane
