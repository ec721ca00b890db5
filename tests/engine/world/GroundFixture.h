/*
 * Builds terrain and texture files in memory or on disk, loads objects from bytes and aims the
 * camera for the tests of this folder.
 */
#pragma once

#include "base/ByteWriter.h"
#include "engine/core/J8Camera.h"
#include "platform/Files.h"

#include <functional>
#include <gtest/gtest.h>

// Small files of a zone's ground, written field by field.
namespace ground
{
// The start of a terrain file, up to the optional cell size.
inline ByteWriter Heights(int size, const std::function<float(float i, float k)>& heightAt)
{
    // The side is written twice, and i runs fastest, so vertex (i, k) is height number k * size +
    // i.
    ByteWriter file;
    file.I32(size).I32(size).I32(0);
    for (int k = 0; k < size; ++k)
    {
        for (int i = 0; i < size; ++i)
            file.F32(heightAt(static_cast<float>(i), static_cast<float>(k)));
    }
    return file;
}

inline ByteWriter Flat(int size, float height = 5)
{
    return Heights(size, [height](float, float) { return height; });
}

inline void SaveTexture(std::string_view name, Size size, const std::vector<Color>& texels)
{
    ByteWriter file;
    file.I32(0).I32(size.width).I32(size.height).I32(0).I32(1).Array(texels);
    ASSERT_TRUE(platform::SaveFile(name, file.Data()));
}

template <class T, class... Extra>
bool Load(T& object, const Bytes& bytes, Extra... extra)
{
    // Running past the end counts as failure even if the object's own Load returns true.
    LoadContext file(bytes);
    return object.Load(file, extra...) && !file.Failed();
}

inline void LookAt(const Vector3& eye, const Vector3& target, const Vector3& up = {0, 1, 0})
{
    // The camera is gone on return; what Apply has set remains.
    CJ8Camera camera;
    camera.SetVectors(eye, target, up);
    camera.Apply();
}
}  // namespace ground
