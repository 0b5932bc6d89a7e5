/*
 * Passes what documents want from sounds and scene nodes on to the shared sound controller and to
 * the nodes themselves. It keeps no state: a sound is known by the number that `PlaySound`
 * returns, and a node by its pointer, which stays good between `HoldNode` and `DropNode`.
 */
#include "pages/FolioPelioMediaInterface.h"

#include "pages/RML.h"
#include "platform/engine/scene/Node.h"
#include "sound/SoundsController.h"

#include <stdexcept>

using pelio2d::Node;
using zu::SoundsController;

void FolioPelioMediaInterface::HoldNode(Node* node)
{
    const Node* const page = RML::getCurrentNode();
    // Tested before the node is retained, so a refused node needs no `DropNode`. Without a current
    // page there is nothing to compare with, and the node is accepted.
    if (page && page->isShownIn(*node))
        throw std::invalid_argument("A page cannot show itself, or a node that it lies in");
    node->retain();
}

void FolioPelioMediaInterface::DropNode(Node* node)
{
    node->release();
}

void FolioPelioMediaInterface::EnterNode(Node* node)
{
    node->enter();
}

void FolioPelioMediaInterface::LeaveNode(Node* node)
{
    node->leave();
}

Folio::Core::Vector2f FolioPelioMediaInterface::GetNodeSize(const Node* node)
{
    return {node->getContentSize().width, node->getContentSize().height};
}

int FolioPelioMediaInterface::PlaySound(const Sound& sound, std::function<void()> end)
{
    SoundsController& front = *SoundsController::shared();
    const char* path = sound.source.CString();
    // Just one of the two calls is made, so the end function can be moved in both.
    return sound.synchronised ? front.playEffectSync(path, std::move(end), 0, sound.repeated, sound.volume)
                              : front.playWithCallback(path, std::move(end), sound.repeated, sound.volume);
}

void FolioPelioMediaInterface::StopSound(int id)
{
    SoundsController::shared()->stopEffect(unsigned(id));
}

void FolioPelioMediaInterface::PauseSound(int id)
{
    SoundsController::shared()->pauseEffect(id);
}

void FolioPelioMediaInterface::ResumeSound(int id)
{
    SoundsController::shared()->resumeEffect(id);
}

void FolioPelioMediaInterface::SetSoundVolume(int id, float volume)
{
    SoundsController::shared()->setEffectVolume(id, volume);
}

void FolioPelioMediaInterface::AddSoundFilter(int id, Filter filter, double hertz)
{
    using zu::SoundEngine::FilterType;
    zu::SoundEngine::SoundFilter record;
    // Whatever is not low-pass counts as high-pass. The record carries the frequency in its first
    // parameter.
    record.type = filter == Filter::LowPass ? FilterType::LowPass : FilterType::HighPass;
    record.param1 = hertz;
    SoundsController::shared()->setSoundFilter(id, record);
}

void FolioPelioMediaInterface::RemoveSoundFilters(int id)
{
    SoundsController::shared()->removeAllFilters(id);
}
