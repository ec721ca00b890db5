#pragma once

#include <memory>

// One counted reference to a shared resource. Copying it takes another reference and dropping it
// gives one back; the resource goes with the last. Emptying a manager or a cache only makes it
// forget the resource, so a reference never dangles.
template <class T>
using ResourceRef = std::shared_ptr<T>;
