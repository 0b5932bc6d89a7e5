/*
 * Creates a node's skeletons and moves them on. The list holds them weakly: the reference from
 * createSpine is the caller's until destroySpine gives it back, and an entry whose skeleton is
 * gone is passed over. Movement and callbacks are separate passes over that list.
 */
#include "pages/SpineInstance.h"

#include <algorithm>

using pelio2d::Ref;

RML::SpineInstance* RML::createSpine(const std::string& source)
{
    skeleton::Skeleton* skeleton = skeleton::Skeleton::create(source + ".json", source + "_full.atlas", 1);
    if (!skeleton)
        return nullptr;
    // Entries of destroyed skeletons are swept out here, so that the list doesn't grow with every
    // one ever made.
    spines.erase(std::remove_if(spines.begin(), spines.end(), [](const auto& spine) { return !spine.lock(); }),
                 spines.end());
    auto* spine = new SpineInstance(skeleton);
    spines.emplace_back(spine);
    return spine;
}

void RML::destroySpine(SpineInstance* spine)
{
    // During runSpineCallbacks the loop holds a reference too, so the release alone may not end
    // the instance.
    spine->disconnect();
    spine->release();
}

void* RML::spineCommand(SpineInstance* spine, const char* command, void* data)
{
    return spine->command(command, data);
}

void RML::advanceSpines(float seconds)
{
    for (const auto& weak : spines)
        if (const Ref<SpineInstance> spine = weak.lock())
            spine->skeleton->advance(seconds);
}

void RML::runSpineCallbacks()
{
    // A copy, since callbacks may create skeletons.
    for (const auto& weak : std::vector(spines))
        if (const Ref<SpineInstance> spine = weak.lock())
            spine->runCallbacks();
}
