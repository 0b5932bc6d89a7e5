#include "pages/FolioPelioSystemInterface.h"

#include "pages/FolioGlue.h"
#include "pages/RML.h"
#include "platform/package/Log.h"

Folio::Core::Time FolioPelioSystemInterface::GetElapsedTime()
{
    const std::chrono::duration<Folio::Core::Time> elapsed = std::chrono::steady_clock::now() - startTime;
    return elapsed.count();
}

bool FolioPelioSystemInterface::LogMessage(Folio::Core::Log::Type, const Folio::Core::String& message)
{
    pelio2d::logLine("%s", message.CString());
    return true;
}

void FolioPelioSystemInterface::ActivateKeyboard()
{
    currentNode().showKeyboard();
}

void FolioPelioSystemInterface::DeactivateKeyboard()
{
    currentNode().hideKeyboard();
}
