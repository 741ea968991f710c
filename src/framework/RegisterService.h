#pragma once

#include "engine/base/Log.h"
#include "engine/types/Type.h"
#include "framework/ServiceFactory.h"

#include <map>
#include <span>
#include <string>

namespace Corvane {

/// What the tables of the game and its scenes can name: rows of services, and who makes them.
using ServiceMakers = std::map<std::string, std::unique_ptr<Locatable> (*)(), std::less<>>;
inline ServiceMakers& AllServiceMakers()
{
    static ServiceMakers makers;
    return makers;
}

/// Lets a service take part, in the place that a table gives to its name. One object in its source file:
///
///     const RegisterService<MasonService> Registered;
///
/// A class that fills the row of another name says so: stand-ins for services outside of the game.
template <class T> class RegisterService {
public:
    explicit RegisterService(const std::string& row = eng::className(typeid(T)))
    {
        const bool isNew
            = AllServiceMakers()
                  .try_emplace(row, []() -> std::unique_ptr<Locatable> { return std::make_unique<T>(); })
                  .second;
        if (!isNew)
            eng::logError("two services are registered as " + row + "; the later one is left out");
    }
};

/// Makes the services of a table in its order. A row that nobody has registered is an error, but the others
/// are made.
inline void AddServices(std::span<const std::string_view> rows, ServiceFactory& services)
{
    for (const std::string_view row : rows) {
        const auto maker = AllServiceMakers().find(row);
        if (maker != AllServiceMakers().end())
            services.Add(maker->second());
        else
            eng::logError("no service is registered as " + std::string(row));
    }
}

} // namespace Corvane
