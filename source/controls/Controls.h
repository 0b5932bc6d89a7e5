#pragma once

/// Form controls for page documents: forms, inputs, text areas, selects, tab sets and data grids.
///
/// A control keeps its state in attributes ("value", "checked", "disabled") and reacts when they change, so a script
/// that sets one acts like the user. Its visible parts are child elements with fixed tags, for style sheets to address.
/// Event handlers may remove or change a control in the middle of any of its operations.
namespace Folio::Controls {

/// Registers the controls' tags and the property "min-rows" with the running document engine. Further calls do nothing
/// until the engine has shut down, so instancers that replaced ours stay in place.
void Initialise();

} // namespace Folio::Controls
