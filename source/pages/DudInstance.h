#pragma once

#include "animation/Core.h"
#include "animation/GLAPLTexture.h"
#include "core/AppLifeListener.h"
#include "pages/RenderOperation.h"
#include "platform/engine/render/ProgramState.h"

#include <functional>

/// One animation of a document: its player, and the program that shows its texture.
///
/// Two elements that show the same file have two of these. The player's GL resources go while the application is in the
/// background or without a context, and come back by themselves.
class RML::DudInstance : private zu::AppLifeListener {
public:
    /// Raises what the player raises for a file that it cannot play.
    DudInstance(RML& node, const std::string& path);
    ~DudInstance() override;

    /// Carries one reference for the caller.
    TextureRef* makeTexture();
    pelio2d::ProgramState* programState() const { return dudProgramState; }
    RML& getNode() const { return node; }
    pelio2d::Size stageSize() const;
    std::pair<pelio2d::Vec2, pelio2d::Vec2> boundingBox() const;

    void update(float seconds);
    /// False for an unknown one.
    bool command(const std::string& name, void* data);
    /// The document has let go of it. Nothing is called back any more.
    void release();
    bool isReleased() const;

private:
    using Function = std::function<void()>;

    void smooth(const pelio2d::Size& shown);
    void callBack(Function DudInstance::*function);
    void dropGl();
    void makeGl();

    void applicationDidEnterBackground() override { dropGl(); }
    void applicationWillEnterForeground() override { makeGl(); }
    void clearGLResource() override { dropGl(); }
    void reinitGLResource() override { makeGl(); }

    RML& node;
    std::unique_ptr<DUD::Core> core;
    pelio2d::Ref<DUD::GLAPLTexture> picture;
    pelio2d::Ref<TextureRef> texture;
    pelio2d::Ref<pelio2d::ProgramState> dudProgramState;
    Function onEnd, onEveryFrame;
    pelio2d::Size elementSize;
    bool hasGl = true;
};
