#pragma once

#include "platform/engine/scene/Layer.h"
#include "platform/engine/scene/Scene.h"
#include "services/web/WebViewNode.h"
#include "ui/widgets/BackKeyController.h"

namespace zu {

/// Fills a scene with one local page in the Java side's web view. The page's "closeScene" leads back to the menu; the
/// back key is swallowed. Without Java there is no page, and a cross and the back key lead back.
class WebPageLayer : public pelio2d::Layer, public BackKeyDelegate {
public:
    void onEnter() override;
    void onExit() override;
    bool backPressed() override;

protected:
    explicit WebPageLayer(const char* file) : file(file) {}
    /// Takes over the layer's reference.
    static pelio2d::Scene* sceneAround(WebPageLayer* layer);

private:
    void addCross();

    const char* const file;
    pelio2d::Ref<WebViewNode> page;
};

class MoreGamesWebView : public WebPageLayer {
public:
    static pelio2d::Scene* scene() { return sceneAround(new MoreGamesWebView); }

private:
    MoreGamesWebView() : WebPageLayer("zuHTML/mg.html") {}
};

class ForParentsWebView : public WebPageLayer {
public:
    static pelio2d::Scene* scene() { return sceneAround(new ForParentsWebView); }

private:
    ForParentsWebView() : WebPageLayer("zuHTML/fp.html") {}
};

} // namespace zu
