#pragma once

#include "document/media/MediaInterface.h"

/// The sounds and nodes of documents, which are those of the engine and of the sound front.
class FolioPelioMediaInterface : public Folio::Core::MediaInterface {
public:
    /// Installed for its life.
    FolioPelioMediaInterface() { Install(this); }
    ~FolioPelioMediaInterface() override { Install(nullptr); }

    void HoldNode(pelio2d::Node* node) override;
    void DropNode(pelio2d::Node* node) override;
    void EnterNode(pelio2d::Node* node) override;
    void LeaveNode(pelio2d::Node* node) override;
    Folio::Core::Vector2f GetNodeSize(const pelio2d::Node* node) override;

    int PlaySound(const Sound& sound, std::function<void()> end) override;
    void StopSound(int id) override;
    void PauseSound(int id) override;
    void ResumeSound(int id) override;
    void SetSoundVolume(int id, float volume) override;
    void AddSoundFilter(int id, Filter filter, double hertz) override;
    void RemoveSoundFilters(int id) override;
};
