/*
 * Answers the document engine's calls for time, logging and the keyboard. The keyboard calls go on
 * to the current node: opening it needs one, closing it does nothing without one.
 */
#include "pages/FolioPelioSystemInterface.h"

#include "pages/FolioGlue.h"
#include "pages/RML.h"
#include "platform/package/AssertionObserver.h"
#include "platform/package/Log.h"

Folio::Core::Time FolioPelioSystemInterface::GetElapsedTime()
{
    // Counts in seconds, the default period of a duration: 1500 ms after construction give 1.5.
    const std::chrono::duration<Folio::Core::Time> elapsed = std::chrono::steady_clock::now() - startTime;
    return elapsed.count();
}

bool FolioPelioSystemInterface::LogMessage(Folio::Core::Log::Type type, const Folio::Core::String& message)
{
    using Folio::Core::Log;
    const auto log = type == Log::Error || type == Log::Assert ? pelio2d::logError
                     : type == Log::Warning                    ? pelio2d::logWarning
                                                               : pelio2d::logLine;
    // The text is an argument and not the format, so a percent sign in it stays harmless.
    log("%s", message.CString());
    if (type == Log::Assert)
        pelio2d::noteFailedAssertion(message.CString());
    return true;
}

void FolioPelioSystemInterface::ActivateKeyboard()
{
    currentNode().showKeyboard();
}

void FolioPelioSystemInterface::DeactivateKeyboard()
{
    // A field also loses the focus when its page ends, and the node has closed the keyboard then.
    if (RML* node = FolioGlue::instance()->getCurrentNode())
        node->hideKeyboard();
}
