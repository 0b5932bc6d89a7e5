/*
 * Turns calls with a single name and value into calls with a dictionary of one entry, and prints
 * dictionaries to the log.
 */
#include "device/PLFlurry.h"

#include "platform/package/Log.h"

namespace {

PLFlurry::Parameters oneParameter(const std::string& name, const std::string& value)
{
    pelio2d::Dictionary* parameters = pelio2d::Dictionary::create();
    parameters->set(name, value);
    return parameters;
}

} // namespace

void PLFlurry::logEvent(Text event, Text parameter, Text value, bool timed)
{
    // An untimed event takes the two-argument overload, where the pointer matches Parameters and
    // so isn't turned into a bool.
    if (timed)
        logEvent(event, oneParameter(parameter, value), timed);
    else
        logEvent(event, oneParameter(parameter, value));
}

void PLFlurry::endTimedEvent(Text event, Text parameter, Text value)
{
    endTimedEvent(event, oneParameter(parameter, value));
}

void PLFlurry::debugPrintParameters(Parameters parameters)
{
    // Null is logged as such; an empty dictionary logs nothing.
    if (!parameters)
        return pelio2d::logLine("Flurry::debugPrintParameters: NULL");
    for (const std::string& key : parameters->keys())
        pelio2d::logLine("Flurry::debugPrintParameters: \"%s\" -> \"%s\"", key.c_str(),
                         parameters->get(key).asText().c_str());
}
