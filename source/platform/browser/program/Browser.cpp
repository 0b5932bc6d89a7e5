/*
 * Turns the book's messages into calls on one WebKit view, and WebKit's signals into messages
 * back. Both run on the GLib main loop: the socket's watch drains what has come into obey(), which
 * passes each message to the view or the surface. A navigation takes a round trip: ask() keeps
 * WebKit's decision under a number and sends the address, and decide() settles it when the answer
 * brings that number back. Fonts, sandbox and proxy are set on the context before the view is
 * made, so that the page's process starts with them.
 */
#include "platform/browser/program/Browser.h"

#include <cstdlib>
#include <cstring>
#include <fontconfig/fontconfig.h>
#include <glib-unix.h>
#include <utility>

namespace pelio2d::browser {

namespace {

// A page must not fill the book's memory and log with its navigations.
constexpr size_t longestUrl = 64 << 10, mostUndecided = 256;

bool systemHasFonts()
{
    // This loads a configuration apart from fontconfig's current one, which therefore does not
    // settle before FONTCONFIG_FILE is set.
    FcConfig* system = FcInitLoadConfigAndFonts();
    if (!system)
        return false;
    const FcFontSet* fonts = FcConfigGetFonts(system, FcSetSystem);
    const bool hasFonts = fonts && fonts->nfont > 0;
    // The font set belongs to the configuration, so it is counted before this.
    FcConfigDestroy(system);
    return hasFonts;
}

/// On a system without fonts WebKit draws no text, not even in a font that the page brings. There it gets the book's.
void provideFonts(WebKitWebContext* context, const char* folder)
{
    if (systemHasFonts() || !g_file_test(folder, G_FILE_TEST_IS_DIR))
        return;
    // The usual settings are included, so they go on holding beside the added folder. A missing
    // file is no error there, and the escaping keeps a path with & or < from breaking the XML.
    const char* usual = std::getenv("FONTCONFIG_FILE");
    g_autofree char* settings =
        g_markup_printf_escaped("<fontconfig><include ignore_missing=\"yes\">%s</include><dir>%s</dir></fontconfig>\n",
                                usual ? usual : "/etc/fonts/fonts.conf", folder);
    // The working folder is the book's writable one.
    g_autofree char* file = g_canonicalize_filename("web-fonts.conf", nullptr);
    if (!g_file_set_contents(file, settings, -1, nullptr))
        return;
    // Processes started later inherit the variable, but inside the sandbox they see the file and
    // the folder only because both are added to it, read-only.
    setenv("FONTCONFIG_FILE", file, true);
    webkit_web_context_add_path_to_sandbox(context, file, true);
    webkit_web_context_add_path_to_sandbox(context, folder, true);
}

WebKitWebContext* makeContext(const char* fontFolder, const char* const* hosts)
{
    WebKitWebContext* context = webkit_web_context_new_ephemeral();
    webkit_web_context_set_sandbox_enabled(context, true);
    provideFonts(context, fontFolder);

    // Pictures, fetch and web sockets never ask for a policy decision. A proxy that does not exist stops them all.
    WebKitNetworkProxySettings* proxy = webkit_network_proxy_settings_new("none://", hosts);
    // The hosts are the proxy's exceptions and are reached directly; an empty list leaves none.
    webkit_website_data_manager_set_network_proxy_settings(webkit_web_context_get_website_data_manager(context),
                                                           WEBKIT_NETWORK_PROXY_MODE_CUSTOM, proxy);
    webkit_network_proxy_settings_free(proxy);

    const auto cancel = +[](WebKitWebContext*, WebKitDownload* download, void*) { webkit_download_cancel(download); };
    g_signal_connect(context, "download-started", G_CALLBACK(cancel), nullptr);
    return context;
}

} // namespace

// The members' order matters: the view is built on the surface's backend, so _surface must be
// declared before _view.
Browser::Browser(Connection& book, const char* fontFolder, const char* const* hosts)
    : _book(book), _surface(book),
      _view(webkit_web_view_new_with_context(webkit_web_view_backend_new(_surface.backend(), nullptr, nullptr),
                                             makeContext(fontFolder, hosts)))
{
    // Without GStreamer's plug-ins a <video> ends the page's process, so media are only for books that name a host.
    webkit_settings_set_enable_media(webkit_web_view_get_settings(_view), hosts[0] != nullptr);
    connectSignals();
    watchSocket();
}

void Browser::connectSignals()
{
    const auto onPolicy =
        +[](WebKitWebView*, WebKitPolicyDecision* decision, WebKitPolicyDecisionType type, Browser* self) -> gboolean {
        // False leaves a response to WebKit's own handling. The other types, navigations and new
        // windows, both carry a navigation decision, which ask() relies on. True tells WebKit that
        // the answer may come later.
        if (type == WEBKIT_POLICY_DECISION_TYPE_RESPONSE)
            return false;
        self->ask(decision);
        return true;
    };
    // True keeps WebKit from replacing the page with an error page.
    const auto onLoadFailed =
        +[](WebKitWebView*, WebKitLoadEvent, char* url, GError* error, Browser* self) -> gboolean {
        self->reportLoadFailure(url, *error);
        return true;
    };
    const auto onTerminated = +[](WebKitWebView*, WebKitWebProcessTerminationReason, Browser* self) {
        self->_book.send({Kind::Failure, {}, "the page's process has ended"});
    };
    g_signal_connect(_view, "decide-policy", G_CALLBACK(onPolicy), this);
    g_signal_connect(_view, "load-failed", G_CALLBACK(onLoadFailed), this);
    g_signal_connect(_view, "web-process-terminated", G_CALLBACK(onTerminated), this);
}

void Browser::watchSocket()
{
    const auto onReadable = +[](int, GIOCondition, void* data) -> gboolean {
        auto& self = *static_cast<Browser*>(data);
        // Output queues up only behind messages that the book will answer, and it pings besides.
        self._book.flush();
        // One wake-up may stand for several messages, so all that are there are obeyed. Returning
        // false once the connection is closed removes the watch.
        while (const auto message = self._book.receive())
            self.obey(*message);
        return self._book.isOpen();
    };
    g_unix_fd_add(socketDescriptor, G_IO_IN, onReadable, this);
}

void Browser::obey(const Message& message)
{
    const auto& numbers = message.numbers;
    switch (message.kind) {
    case Kind::Resize:
        // The scale travels in thousandths, as messages carry whole numbers: 1500 becomes 1.5.
        return _surface.resize(numbers[0], numbers[1], numbers[2] / 1000.f);
    case Kind::SetVisible:
        return _surface.setVisible(numbers[0]);
    case Kind::LoadFile:
        return loadFile(message.text);
    case Kind::LoadUrl:
        return webkit_web_view_load_uri(_view, message.text.c_str());
    case Kind::StopLoading:
        return webkit_web_view_stop_loading(_view);
    case Kind::Evaluate:
        return evaluate(message.text);
    case Kind::Touch:
        return _surface.touch(TouchStep(numbers[0]), numbers[1], numbers[2]);
    case Kind::Scroll:
        return _surface.scroll(numbers[0], numbers[1], numbers[2]);
    case Kind::Decision:
        return decide(numbers[0], numbers[1]);
    case Kind::PictureTaken:
        return _surface.pictureTaken();
    case Kind::Ping:
        return answerPing();
    default:
        return;
    }
}

void Browser::loadFile(const std::string& path)
{
    // Escapes what a URL cannot hold, a space as %20. It gives null for a path that is not
    // absolute, and then nothing is loaded.
    g_autofree char* url = g_filename_to_uri(path.c_str(), nullptr, nullptr);
    if (url)
        webkit_web_view_load_uri(_view, url);
}

void Browser::evaluate(const std::string& script)
{
    // WebKit takes only valid UTF-8, so broken bytes are replaced first.
    g_autofree char* valid = g_utf8_make_valid(script.data(), gssize(script.size()));
    webkit_web_view_run_javascript(_view, valid, nullptr, nullptr, nullptr);
}

void Browser::answerPing()
{
    const auto onResult = [](GObject*, GAsyncResult*, void* book) {
        static_cast<Connection*>(book)->send({Kind::Pong});
    };
    // The pong waits for a script to pass through the page's process, so a hanging page gives
    // none, though this process still reads its messages. The result is not looked at: a script
    // that fails answers too.
    webkit_web_view_run_javascript(_view, "0", nullptr, onResult, &_book);
}

void Browser::ask(WebKitPolicyDecision* decision)
{
    WebKitNavigationAction* action =
        webkit_navigation_policy_decision_get_navigation_action(WEBKIT_NAVIGATION_POLICY_DECISION(decision));
    const char* url = webkit_uri_request_get_uri(webkit_navigation_action_get_request(action));
    // A dropped navigation is refused at once and gets no number. Only the first one sends a
    // warning, or the flood would go on in the log.
    if (std::strlen(url) > longestUrl || _undecided.size() >= mostUndecided) {
        webkit_policy_decision_ignore(decision);
        if (!std::exchange(_hasWarnedOfFlood, true))
            _book.send({Kind::Warning, {}, "URLs that are too long or too many are dropped"});
        return;
    }
    // Counts 1, 2, 3 and so on; after INT32_MAX the remainder is 0 and it starts again at 1,
    // without overflow.
    _lastNavigation = _lastNavigation % INT32_MAX + 1;
    // The reference keeps the decision alive after the signal handler returns, until decide()
    // gives it back.
    _undecided[_lastNavigation] = WEBKIT_POLICY_DECISION(g_object_ref(decision));
    _book.send({Kind::Navigation, {_lastNavigation}, url});
}

void Browser::decide(int32_t number, bool load)
{
    // Taking the entry out first means that a number is settled once; a repeated or unknown one
    // does nothing.
    const auto entry = _undecided.extract(number);
    if (!entry)
        return;
    if (load)
        webkit_policy_decision_use(entry.mapped());
    else
        webkit_policy_decision_ignore(entry.mapped());
    g_object_unref(entry.mapped());
}

void Browser::reportLoadFailure(const char* url, const GError& error)
{
    // A stopped load and a refused navigation also arrive here as errors, but they are intended
    // and not worth a warning.
    const bool wasStopped =
        g_error_matches(&error, WEBKIT_NETWORK_ERROR, WEBKIT_NETWORK_ERROR_CANCELLED) ||
        g_error_matches(&error, WEBKIT_POLICY_ERROR, WEBKIT_POLICY_ERROR_FRAME_LOAD_INTERRUPTED_BY_POLICY_CHANGE);
    if (!wasStopped)
        _book.send({Kind::Warning, {}, std::string(url) + " cannot be loaded: " + error.message});
}

} // namespace pelio2d::browser
