#pragma once

#include "platform/gfx/RenderState.h"

#include <epoxy/gl.h>
#include <utility>
#include <vector>

namespace gfx
{

// One sampler object for each way of reading a texture that has come up; there are only a handful.
class GlSamplers
{
public:
    GlSamplers() = default;
    ~GlSamplers();

    GlSamplers(const GlSamplers&) = delete;
    GlSamplers& operator=(const GlSamplers&) = delete;

    GLuint Get(Sampler sampler, bool hasMipMaps);

private:
    std::vector<std::pair<Sampler, GLuint>> m_samplers;
};

}  // namespace gfx
