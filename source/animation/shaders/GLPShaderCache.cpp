/*
 * Looks a shader up by name and makes it on the first request; the reference into the map stores
 * it.
 */
#include "animation/shaders/GLPShaderCache.h"

#include "animation/shaders/GLPFactory.h"

GLPShaderCache GLPShaderCache::instance;

GLPShader* GLPShaderCache::getProgram(const std::string& name)
{
    GLPShader*& shader = _programs[name];
    if (!shader)
        shader = GLPFactory::createGLPProgram(name);
    return shader;
}
