#pragma once

#include "platform/engine/base/Object.h"

#include <cstdint>
#include <functional>
#include <map>
#include <string>

/// The native side of the Java activity's one web view, which lies over a rectangle of the screen.
///
/// The book calls script functions of the page by name. The page navigates to "scheme://name/?key=value&...", and the
/// callback of that name runs; it may release this object. Java knows the object by a handle of `zu::PageMessages`, not
/// by its address. GL thread.
class VXWebView : public pelio2d::Object {
public:
    using Parameters = std::map<std::string, std::string>;
    using Callback = std::function<void(VXWebView*, Parameters)>;

    VXWebView();
    ~VXWebView() override;
    /// Lets messages through again after `removeWebView`. Always true.
    bool init();

    /// The rectangle is in pixels of the frame.
    void showWebView(float x, float y, float width, float height);
    void showWebViewWithURL(const char* url, float x, float y, float width, float height);
    void showWebViewWithFile(const char* path, float x, float y, float width, float height);
    void updateURL(const char* url);
    void loadFromFile(const char* path);
    /// No message reaches any `VXWebView` from now until the next `init`.
    void removeWebView();
    /// For other kinds of device.
    void setScroll(bool) {}

    /// A name keeps its first callback.
    void addCallback(const std::string& name, Callback callback) { callbacks.emplace(name, std::move(callback)); }
    void call(const std::string& function, const Parameters& parameters);

    /// The name of a message: from "://" to the next "/". A query is not cut off. Empty without a scheme.
    static std::string getHost(const std::string& url);
    /// Nothing is decoded. The first value of a key wins, and pieces that are no "key=value" are skipped.
    static Parameters getParams(const std::string& url);
    void _callCallback(const std::string& name, const Parameters& parameters);

private:
    void receive(const std::string& url);

    inline static bool isRemoved = false;

    const int64_t handle;
    std::map<std::string, Callback> callbacks;
};
