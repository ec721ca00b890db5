#pragma once

#include "sandbox/builder/Outline.h"

// The geometry of effects: surfaces turned about the vertical axis through the node's `ring` children.

// An effect shape and, beside it, its progressive mesh.
void BuildEffectShape(const Build& build, const Node& node);
// A vertex-animated mesh, whose rings move from their first place to their last.
void BuildEffectMesh(const Build& build, const Node& node);

// The node's `colors=`, spread evenly over so many entries; white without any.
std::vector<Color> ColorRamp(const Node& node, int count);
