#pragma once

#include "sandbox/builder/Outline.h"

// The triangles of the solids below a line of a model; docs/sandbox.md describes the solids.
struct SolidMesh
{
    enum class Detail
    {
        Near,
        Far,  // fewer sides, and without the solids marked +detail
    };

    struct Vertex
    {
        Vector3 position;
        Vector3 normal;
        Vector2 uv;
        // One joint, or two of which the first has the weight; none outside a skin.
        std::vector<std::string> joints;
        float weight = 1;
    };

    explicit SolidMesh(const Node& parent, Detail detail = Detail::Near);

    std::vector<Vertex> vertices;
    std::vector<uint16_t> indices;
};

// Degrees about x, y and z, applied in the order z, x, y.
Quaternion RotationFromDegrees(const Vector3& degrees);

// The joint on the other side of the body: "hand_l" for "hand_r". One in the middle is its own.
std::string MirroredJoint(std::string name);
