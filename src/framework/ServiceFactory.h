#pragma once

#include "core/Locatable.h"

#include <memory>
#include <vector>

namespace Corvane {

/// The services of one scope in their order, which is the order of every phase of their lives.
class ServiceFactory {
public:
    struct Entry {
        Locatable* Service = nullptr;
        std::unique_ptr<Locatable> Owned; // none for components of the scene
    };

    /// Answers the service, for those that others are built with.
    template <class T> T& Add(std::unique_ptr<T> service)
    {
        T& added = *service;
        Services.push_back({&added, std::move(service)});
        return added;
    }
    void Add(Locatable& component) { Services.push_back({&component, nullptr}); }

    std::vector<Entry> Services;
};

} // namespace Corvane
