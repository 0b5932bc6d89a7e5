#pragma once

#include "document/values/Types.h"

namespace Folio::Core {

class Context;
class ContextInstancer;
class Decorator;
class DecoratorInstancer;
class Dictionary;
class Element;
class ElementDocument;
class ElementInstancer;
class Event;
class EventInstancer;
class EventListener;
class EventListenerInstancer;
class FontEffect;
class FontEffectInstancer;
class PropertyDictionary;
class Stream;
class StyleSheet;

/// The one place where the engine's objects are made, each by the instancer registered for its name.
///
/// A script layer puts its own instancers in the place of ours and so wraps every element, event and context. Text of
/// a page that contains "<" is read as markup, so text from outside goes through ElementDocument::CreateTextNode.
///
/// Registering adds a reference and returns the instancer; whoever made it then drops its own. Names are stored in
/// lower case and looked up as given.
class Factory {
public:
    static bool Initialise();
    static void Shutdown();

    static ContextInstancer* RegisterContextInstancer(ContextInstancer* instancer);
    static EventInstancer* RegisterEventInstancer(EventInstancer* instancer);
    static EventListenerInstancer* RegisterEventListenerInstancer(EventListenerInstancer* instancer);
    static ElementInstancer* RegisterElementInstancer(const String& name, ElementInstancer* instancer);
    static DecoratorInstancer* RegisterDecoratorInstancer(const String& name, DecoratorInstancer* instancer);
    static FontEffectInstancer* RegisterFontEffectInstancer(const String& name, FontEffectInstancer* instancer);
    /// A tag without an instancer of its own has that of "*".
    static ElementInstancer* GetElementInstancer(const String& tag);
    /// The tags with an instancer of their own.
    static StringList GetElementTags();

    // What these return carries one reference for the caller, or is null.
    static Context* InstanceContext(const String& name);
    static Element* InstanceElement(Element* parent, const String& instancer, const String& tag,
                                    const Dictionary& attributes);
    static Element* InstanceElement(ElementInstancer* instancer, Element* parent, const String& tag,
                                    const Dictionary& attributes);
    /// For the time in which an element gets its first attributes.
    static const Element* GetParentOfNewElement();
    static ElementDocument* InstanceDocumentStream(Context* context, Stream* stream);
    static Decorator* InstanceDecorator(const String& name, const PropertyDictionary& properties);
    static FontEffect* InstanceFontEffect(const String& name, const PropertyDictionary& properties);
    static StyleSheet* InstanceStyleSheetString(const String& string);
    static StyleSheet* InstanceStyleSheetFile(const String& file_name);
    static StyleSheet* InstanceStyleSheetStream(Stream* stream);
    static Event* InstanceEvent(Element* target, const String& name, const Dictionary& parameters, bool interruptible);
    /// Null while no listener instancer is registered.
    static EventListener* InstanceEventListener(const String& value, Element* element);

    /// Turns character data of a page into children of the parent.
    static bool InstanceElementText(Element* parent, const String& text);
    /// Reads markup into the parent.
    static bool InstanceElementStream(Element* parent, Stream* stream);

    static void ClearStyleSheetCache();
    static void ClearTemplateCache();

    /// Whether runs of white space between tags make no text element.
    static void SetIgnoreWhiteSpaceTags(bool ignore) { ignoreWhiteSpaceTags = ignore; }
    static bool ignoreWhiteSpaceTags;
};

} // namespace Folio::Core
