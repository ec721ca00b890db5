#pragma once

#include <memory>
#include <string>

// One counted reference to a shared resource. Copying it takes another reference and dropping it
// gives one back; the resource goes with the last. Emptying a manager or a cache only makes it
// forget the resource, so a reference never dangles.
template <class T>
using ResourceRef = std::shared_ptr<T>;

// Empty for no resource, which is how files store that.
template <class T>
std::string FileNameOf(const ResourceRef<T>& resource)
{
    return resource ? resource->GetFileName() : std::string();
}
