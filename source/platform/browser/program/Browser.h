#pragma once

#include "platform/browser/Connection.h"
#include "platform/browser/program/Surface.h"

#include <map>
#include <wpe/webkit.h>

namespace pelio2d::browser {

/// One WebKit view that obeys the book's messages and asks the book about every navigation. It stores nothing on disk,
/// and lives until the process is killed.
class Browser {
public:
    /// The folder has fonts for a system without any. `hosts` ends with null, and no other host can be reached.
    Browser(Connection& book, const char* fontFolder, const char* const* hosts);

private:
    void connectSignals();
    void watchSocket();
    void obey(const Message& message);
    void loadFile(const std::string& path);
    void evaluate(const std::string& script);
    void answerPing();
    void ask(WebKitPolicyDecision* decision);
    void decide(int32_t number, bool load);
    void reportLoadFailure(const char* url, const GError& error);

    Connection& _book;
    Surface _surface;
    WebKitWebView* _view;
    /// Navigations that wait for the book; each holds a reference.
    std::map<int32_t, WebKitPolicyDecision*> _undecided;
    int32_t _lastNavigation = 0;
    bool _hasWarnedOfFlood = false;
};

} // namespace pelio2d::browser
