/*
 * Makes OpenGL sampler objects on demand and shares them between equal settings. Get searches the
 * list by value and adds an object only when none matches; handles stay valid until the destructor
 * deletes them.
 */
#include "platform/gfx/GlSamplers.h"

namespace gfx
{
namespace
{

GLint ToGl(Address address)
{
    switch (address)
    {
    case Address::Mirror: return GL_MIRRORED_REPEAT;
    case Address::Clamp: return GL_CLAMP_TO_EDGE;
    case Address::Border: return GL_CLAMP_TO_BORDER;
    default: return GL_REPEAT;
    }
}

GLint MinifyingFilter(bool smooth, Filter mipFilter)
{
    switch (mipFilter)
    {
    // Without a mip filter only the base level is read.
    case Filter::None: return smooth ? GL_LINEAR : GL_NEAREST;
    case Filter::Point: return smooth ? GL_LINEAR_MIPMAP_NEAREST : GL_NEAREST_MIPMAP_NEAREST;
    default: return smooth ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST_MIPMAP_LINEAR;
    }
}

GLuint MakeSampler(const Sampler& sampler)
{
    // Relies on the order of Filter: everything after Point counts as smooth.
    const bool smooth = sampler.filter > Filter::Point;
    GLuint handle = 0;
    glGenSamplers(1, &handle);
    glSamplerParameteri(handle, GL_TEXTURE_WRAP_S, ToGl(sampler.addressU));
    glSamplerParameteri(handle, GL_TEXTURE_WRAP_T, ToGl(sampler.addressV));
    glSamplerParameteri(handle, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
    glSamplerParameteri(handle, GL_TEXTURE_MIN_FILTER, MinifyingFilter(smooth, sampler.mipFilter));
    return handle;
}

}  // namespace

GlSamplers::~GlSamplers()
{
    for (const auto& [sampler, handle] : m_samplers)
        glDeleteSamplers(1, &handle);
}

GLuint GlSamplers::Get(Sampler sampler, bool hasMipMaps)
{
    // Done before the search, so that settings differing only in the mip filter share one object
    // when there are no mip maps.
    if (!hasMipMaps)
        sampler.mipFilter = Filter::None;

    for (const auto& [known, handle] : m_samplers)
    {
        if (known == sampler)
            return handle;
    }
    return m_samplers.emplace_back(sampler, MakeSampler(sampler)).second;
}

}  // namespace gfx
