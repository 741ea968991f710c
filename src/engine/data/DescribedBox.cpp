#include "engine/types/Described.h"

#include <cstddef>

namespace eng {

namespace {

/// Boxes belong to the lowest floor, which knows no descriptions.
void describeBox(Type& type)
{
    type.name = "Box";
    type.index = typeid(Box);
    type.make = []() -> void* { return new Box(); };
    type.destroy = [](void* box) { delete static_cast<Box*>(box); };
    type.fields = {{"center", offsetof(Box, centre), &valueType<Vec3>},
        {"extents", offsetof(Box, extents), &valueType<Vec3>}};
}

[[maybe_unused]] const bool IsDescribed = (registerType(typeid(Box), "Box", &describeBox), true);

} // namespace

} // namespace eng
