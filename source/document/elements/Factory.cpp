/*
 * Makes elements, documents, events, contexts, decorators, font effects and style sheets through
 * instancers looked up in one program-wide table. Initialise fills that table with the built-in
 * classes and Shutdown empties it; in between, registering under a used name replaces the former
 * instancer. Most makers look up the instancer, let it build the object, and then record the
 * instancer on it so that the object can be given back later. Text and documents also pass through
 * the XML parser. Makers return null on failure, and what they return carries a reference that the
 * caller must take over.
 */
#include "document/elements/Factory.h"

#include "document/elements/Context.h"
#include "document/elements/ContextInstancer.h"
#include "document/elements/ElementDocument.h"
#include "document/elements/ElementHandle.h"
#include "document/elements/ElementInstancer.h"
#include "document/elements/ElementText.h"
#include "document/elements/ElementUtilities.h"
#include "document/elements/EventInstancer.h"
#include "document/elements/PluginRegistry.h"
#include "document/elements/TemplateCache.h"
#include "document/elements/XMLNodeHandlers.h"
#include "document/elements/XMLParser.h"
#include "document/media/ElementCamera.h"
#include "document/media/ElementDud.h"
#include "document/media/ElementPelio.h"
#include "document/media/ElementSound.h"
#include "document/media/ElementSpine.h"
#include "document/media/ElementSpineTrack.h"
#include "document/render/Decorator.h"
#include "document/render/DecoratorNone.h"
#include "document/render/DecoratorTiledInstancer.h"
#include "document/render/ElementImage.h"
#include "document/style/ElementStyle.h"
#include "document/style/PropertyDictionary.h"
#include "document/style/PropertyParserColour.h"
#include "document/style/StyleNames.h"
#include "document/style/StyleSheet.h"
#include "document/style/StyleSheetFactory.h"
#include "document/text/ElementTextDefault.h"
#include "document/text/FontEffects.h"
#include "document/values/DeferredRelease.h"
#include "document/values/Log.h"
#include "document/values/SharedReference.h"
#include "document/values/StreamFile.h"
#include "document/values/StreamMemory.h"
#include "document/values/StringUtilities.h"
#include "document/values/SystemInterface.h"
#include "document/values/TypeName.h"

#include <algorithm>
#include <map>
#include <typeinfo>
#include <utility>

namespace Folio::Core {

// When set, InstanceElementText makes no element for text that is all white space, yet still
// reports success.
bool Factory::ignoreWhiteSpaceTags = false;

namespace {

template <typename Instancer>
using InstancerMap = std::map<String, SharedReference<Instancer>>;

struct Instancers {
    InstancerMap<ElementInstancer> elements;
    InstancerMap<DecoratorInstancer> decorators;
    InstancerMap<FontEffectInstancer> font_effects;
    SharedReference<ContextInstancer> context;
    SharedReference<EventInstancer> event;
    SharedReference<EventListenerInstancer> event_listener;
};

// Never destroyed: what lives at the very end of the program is still released through its instancer.
Instancers& Registered()
{
    // Made on the first call, so it exists for whichever code registers first.
    static auto& instancers = *new Instancers;
    return instancers;
}

// Set only while InstanceElement sets the attributes of a new element, and null otherwise.
// InstanceElementText, for one, appends its element only once it is made, so until then the
// element's own parent link cannot be relied on.
const Element* parent_of_new_element = nullptr;

class NewElementScope {
public:
    // Scopes nest: if setting the attributes of A makes B inside A, the variable holds A during
    // B's attributes and then goes back to A's parent.
    explicit NewElementScope(const Element* parent) : former(std::exchange(parent_of_new_element, parent)) {}
    ~NewElementScope() { parent_of_new_element = former; }
    NewElementScope(const NewElementScope&) = delete;
    NewElementScope& operator=(const NewElementScope&) = delete;

private:
    const Element* const former;
};

// The table takes a reference of its own and drops the one to the former instancer. Null empties
// the place, which is how Shutdown uses it.
template <typename Instancer>
Instancer* Replace(SharedReference<Instancer>& place, Instancer* instancer)
{
    place = Share(instancer);
    return instancer;
}

// The swap hands the entries to a temporary that dies at the end of the statement, so an instancer
// that calls back into the factory while it is released meets no half-destroyed map.
template <typename Instancer>
void ReleaseAll(InstancerMap<Instancer>& instancers)
{
    // The table is empty before the first instancer is released.
    InstancerMap<Instancer>().swap(instancers);
}

// Registration turns names into lower case but this lookup does not, so callers pass them in lower
// case.
template <typename Instancer>
Instancer* Find(const InstancerMap<Instancer>& instancers, const String& name)
{
    const auto entry = instancers.find(name);
    return entry == instancers.end() ? nullptr : entry->second.Get();
}

template <typename ElementClass>
void RegisterElement(const char* tag)
{
    // The adopted reference lasts until the end of the statement; from then on the table's
    // reference alone keeps the instancer alive.
    Factory::RegisterElementInstancer(tag, Adopt(new ElementInstancerGeneric<ElementClass>).Get());
}

/// What a decorator or font effect is declared with, read by its own vocabulary.
struct Declaration {
    // Names in the common list are left for the caller to read from the declared properties, as
    // the instancer's vocabulary need not know them. They still count for the specificity: a
    // z-index of specificity 5 beside others of 3 gives 5. With nothing declared it stays at -1.
    Declaration(const PropertySpecification& specification, const PropertyDictionary& declared,
                const PropertyNameList& common)
    {
        for (const auto& [name, property] : declared.GetProperties()) {
            specificity = std::max(specificity, property.specificity);
            if (!common.count(name))
                specification.ParsePropertyDeclaration(properties, name, property.Get<String>(), property.source,
                                                       property.source_line_number);
        }
        specification.SetPropertyDefaults(properties);
    }

    PropertyDictionary properties;
    int specificity = -1;
};

} // namespace

bool Factory::Initialise()
{
    Instancers& instancers = Registered();
    // An application may register its own context and event instancers beforehand, and they are
    // kept. The elements, decorators and font effects below are registered regardless and replace
    // earlier ones of the same name.
    if (!instancers.context)
        RegisterContextInstancer(Adopt(new ContextInstancerDefault).Get());
    if (!instancers.event)
        RegisterEventInstancer(Adopt(new EventInstancerDefault).Get());

    RegisterElement<Element>("*");
    RegisterElement<ElementHandle>("handle");
    RegisterElement<ElementImage>("img");
    RegisterElement<ElementDud>("dud");
    RegisterElement<ElementCamera>("camera");
    RegisterElement<ElementPelio>("pelio");
    RegisterElement<ElementSound>("sound");
    RegisterElement<ElementSpine>("spine");
    RegisterElement<ElementSpineTrack>("spinetrack");
    RegisterElement<ElementDocument>("body");
    RegisterElement<ElementTextDefault>("#text");

    RegisterDecoratorInstancer("tiled-horizontal", Adopt(new DecoratorTiledHorizontalInstancer).Get());
    RegisterDecoratorInstancer("tiled-vertical", Adopt(new DecoratorTiledVerticalInstancer).Get());
    RegisterDecoratorInstancer("tiled-box", Adopt(new DecoratorTiledBoxInstancer).Get());
    RegisterDecoratorInstancer("image", Adopt(new DecoratorTiledImageInstancer).Get());
    RegisterDecoratorInstancer("none", Adopt(new DecoratorNoneInstancer).Get());

    RegisterFontEffectInstancer("shadow", Adopt(new FontEffectShadowInstancer).Get());
    RegisterFontEffectInstancer("outline", Adopt(new FontEffectOutlineInstancer).Get());
    RegisterFontEffectInstancer("none", Adopt(new FontEffectNoneInstancer).Get());

    XMLParser::RegisterNodeHandler("", Adopt(new XMLNodeHandlerDefault).Get());
    XMLParser::RegisterNodeHandler("body", Adopt(new XMLNodeHandlerBody).Get());
    XMLParser::RegisterNodeHandler("head", Adopt(new XMLNodeHandlerHead).Get());
    XMLParser::RegisterNodeHandler("template", Adopt(new XMLNodeHandlerTemplate).Get());
    return true;
}

// Afterwards contexts and events can no longer be made, and their makers return null. As
// Initialise looks for empty places, calling it again puts the defaults back.
void Factory::Shutdown()
{
    Instancers& instancers = Registered();
    ReleaseAll(instancers.elements);
    ReleaseAll(instancers.decorators);
    ReleaseAll(instancers.font_effects);
    RegisterContextInstancer(nullptr);
    RegisterEventListenerInstancer(nullptr);
    RegisterEventInstancer(nullptr);
    XMLParser::ReleaseHandlers();
}

ContextInstancer* Factory::RegisterContextInstancer(ContextInstancer* instancer)
{
    return Replace(Registered().context, instancer);
}

EventInstancer* Factory::RegisterEventInstancer(EventInstancer* instancer)
{
    return Replace(Registered().event, instancer);
}

EventListenerInstancer* Factory::RegisterEventListenerInstancer(EventListenerInstancer* instancer)
{
    return Replace(Registered().event_listener, instancer);
}

ElementInstancer* Factory::RegisterElementInstancer(const String& name, ElementInstancer* instancer)
{
    // The index operator creates an empty entry for a new name, which Replace then fills.
    // Registering null leaves the name in the table without an instancer, so that
    // GetElementInstancer falls back to "*" for it.
    return Replace(Registered().elements[name.ToLower()], instancer);
}

DecoratorInstancer* Factory::RegisterDecoratorInstancer(const String& name, DecoratorInstancer* instancer)
{
    return Replace(Registered().decorators[name.ToLower()], instancer);
}

FontEffectInstancer* Factory::RegisterFontEffectInstancer(const String& name, FontEffectInstancer* instancer)
{
    return Replace(Registered().font_effects[name.ToLower()], instancer);
}

// A tag without an instancer of its own, such as "div" after Initialise alone, gets the one for
// "*". The result is null only when that is not registered either.
ElementInstancer* Factory::GetElementInstancer(const String& tag)
{
    static const String any_tag("*");
    ElementInstancer* instancer = Find(Registered().elements, tag);
    return instancer ? instancer : Find(Registered().elements, any_tag);
}

// Sorted, as the map is, and including the special names "*" and "#text".
StringList Factory::GetElementTags()
{
    StringList tags;
    for (const auto& [tag, instancer] : Registered().elements)
        tags.push_back(tag);
    return tags;
}

// Contexts and events

Context* Factory::InstanceContext(const String& name)
{
    ContextInstancer* instancer = Registered().context;
    Context* context = instancer ? instancer->InstanceContext(name) : nullptr;
    if (context)
        context->SetInstancer(instancer);
    return context;
}

Event* Factory::InstanceEvent(Element* target, const String& name, const Dictionary& parameters, bool interruptible)
{
    EventInstancer* instancer = Registered().event;
    Event* event = instancer ? instancer->InstanceEvent(target, name, parameters, interruptible) : nullptr;
    // Without this, Event::OnReferenceDeactivate would have nobody to give the event to, and it
    // would never be freed.
    if (event)
        event->SetInstancer(instancer);
    return event;
}

EventListener* Factory::InstanceEventListener(const String& value, Element* element)
{
    EventListenerInstancer* instancer = Registered().event_listener;
    // Null as long as no script layer has registered an instancer, so callers must expect it.
    return instancer ? instancer->InstanceEventListener(value, element) : nullptr;
}

// Elements

Element* Factory::InstanceElement(Element* parent, const String& instancer_name, const String& tag,
                                  const Dictionary& attributes)
{
    // The first name chooses the class and the second is the tag that the element gets; the two
    // may differ.
    return InstanceElement(GetElementInstancer(instancer_name), parent, tag, attributes);
}

Element* Factory::InstanceElement(ElementInstancer* maker, Element* parent, const String& tag,
                                  const Dictionary& attributes)
{
    // The constructor of a script's class may register another one for its tag.
    const auto instancer = Share(maker);
    const DeferredRelease::Scope scope;
    Element* element = instancer ? instancer->InstanceElement(parent, tag, attributes) : nullptr;
    if (!element)
        return nullptr;
    // Recorded before attributes, listeners and plugins run their code, so that the element can
    // already be released properly.
    element->SetInstancer(instancer);
    {
        const NewElementScope new_element(parent);
        element->SetAttributes(attributes);
    }
    // Comes after SetAttributes, since it is given only the element to find the event attributes
    // on. Plugins are told last and so see an element with its attributes and listeners in place.
    ElementUtilities::BindEventAttributes(element);
    PluginRegistry::NotifyElementCreate(element);
    return element;
}

const Element* Factory::GetParentOfNewElement()
{
    return parent_of_new_element;
}

bool Factory::InstanceElementText(Element* parent, const String& text)
{
    String translated;
    const int translations = GetSystemInterface()->TranslateString(translated, text);
    // Text that was translated, or that contains a "<" such as "a <i>b</i>", may hold markup and
    // goes through the parser; all else becomes a single text element.
    if (translations > 0 || translated.Find("<") != String::npos) {
        // The two body tags take 6 + 7 = 13 characters, which fit in the 32 extra ones.
        const auto stream = Adopt(new StreamMemory(translated.Length() + 32));
        stream->Write("<body>");
        stream->Write(translated);
        stream->Write("</body>");
        // Writing has left the position at the end, and the parser is to read from the start.
        stream->Seek(0, SEEK_SET);
        InstanceElementStream(parent, stream);
        return true;
    }

    const char* begin = translated.CString();
    // Empty text counts as white space too, because all_of is true for an empty range.
    if (ignoreWhiteSpaceTags && std::all_of(begin, begin + translated.Length(), StringUtilities::IsWhitespace<char>))
        return true;

    static const String tag("#text");
    // This reference goes when the method returns: an element of the wrong type is released by it,
    // while a text element lives on as a child of the parent.
    const auto element = Adopt(InstanceElement(parent, tag, tag, Dictionary()));
    if (!element) {
        Log::Message(Log::Error, "Failed to instance text element '%s', instancer returned NULL.",
                     translated.CString());
        return false;
    }
    auto* text_element = element->AsText();
    if (text_element) {
        text_element->SetText(WString(translated));
        parent->AppendChild(text_element);
    } else {
        Log::Message(Log::Error,
                     "Failed to instance text element '%s'. Found type '%s', was expecting a derivative of "
                     "ElementText.",
                     translated.CString(), GetTypeName(*element));
    }
    // The pointer turns into a bool: false when the instancer made something other than a text
    // element.
    return text_element;
}

bool Factory::InstanceElementStream(Element* parent, Stream* stream)
{
    XMLParser(parent).Parse(stream);
    return true;
}

ElementDocument* Factory::InstanceDocumentStream(Context* context, Stream* stream)
{
    // The document is adopted until the very end, so that it is released on each early return and
    // also if the parser throws.
    auto element = Adopt(InstanceElement(nullptr, "body", "body", Dictionary()));
    if (!element) {
        Log::Message(Log::Error, "Failed to instance document, instancer returned NULL.");
        return nullptr;
    }
    auto* document = dynamic_cast<ElementDocument*>(element.Get());
    if (!document) {
        Log::Message(Log::Error,
                     "Failed to instance document element. Found type '%s', was expecting derivative of "
                     "ElementDocument.",
                     GetTypeName(*element));
        return nullptr;
    }

    // The context is set before parsing, so that it is there for whatever the parser adds to the
    // document.
    document->SetContext(context);
    document->lock_layout = 1;
    document->GetStyle()->DeferUpdates();
    XMLParser(document).Parse(stream);
    document->lock_layout = 0;
    // Gives the reference up to the caller. The dynamic_cast above has proved the type, so a
    // static_cast is enough.
    return static_cast<ElementDocument*>(element.Release());
}

// Style

Decorator* Factory::InstanceDecorator(const String& name, const PropertyDictionary& properties)
{
    DecoratorInstancer* instancer = Find(Registered().decorators, name);
    if (!instancer)
        return nullptr;
    static const PropertyNameList common{Z_INDEX};
    const Declaration declaration(instancer->GetPropertySpecification(), properties, common);
    Decorator* decorator = instancer->InstanceDecorator(name, declaration.properties);
    if (!decorator)
        return nullptr;

    // Read from the original properties, because the declaration leaves z-index out. Without one
    // the decorator lies at 0.
    const Property* z_index = properties.GetProperty(Z_INDEX);
    decorator->SetZIndex(z_index ? z_index->Get<float>() : 0);
    decorator->SetSpecificity(declaration.specificity);
    decorator->SetInstancer(instancer);
    return decorator;
}

FontEffect* Factory::InstanceFontEffect(const String& name, const PropertyDictionary& properties)
{
    FontEffectInstancer* instancer = Find(Registered().font_effects, name);
    if (!instancer)
        return nullptr;
    static const PropertyNameList common{Z_INDEX, COLOR};
    const Declaration declaration(instancer->GetPropertySpecification(), properties, common);
    FontEffect* effect = instancer->InstanceFontEffect(name, declaration.properties);
    if (!effect)
        return nullptr;

    // Effects with the same key share their pictures.
    String generation_key;
    // Each value ends in a semicolon, so that "1" and "23" give "1;23;" and cannot be mistaken for
    // "12" and "3". A property that is not set adds nothing. The order is that of the instancer's
    // list, and must stay the same for equal effects to get equal keys.
    for (const String& volatile_name : instancer->GetVolatileProperties()) {
        if (const Property* property = declaration.properties.GetProperty(volatile_name))
            generation_key += property->Get<String>() + ";";
    }
    effect->name = name;
    effect->generation_key = generation_key;
    effect->instancer = instancer;
    effect->SetSpecificity(declaration.specificity);
    // Unlike a decorator, an effect without a z-index is left with the value that it was made
    // with.
    if (const Property* z_index = properties.GetProperty(Z_INDEX))
        effect->SetZIndex(z_index->Get<float>());
    Property colour;
    const Property* declared_colour = properties.GetProperty(COLOR);
    // The declared colour is still text here, as the declaration passed it over. One that does not
    // parse is ignored, and the effect keeps the colour it has.
    if (declared_colour && PropertyParserColour().ParseValue(colour, declared_colour->Get<String>(), {}))
        effect->SetColour(colour.Get<Colourb>());
    return effect;
}

StyleSheet* Factory::InstanceStyleSheetString(const String& string)
{
    const auto stream = Adopt(new StreamMemory(string.CString(), string.Length()));
    return InstanceStyleSheetStream(stream);
}

StyleSheet* Factory::InstanceStyleSheetFile(const String& file_name)
{
    const auto stream = Adopt(new StreamFile);
    // A file that cannot be opened gives null, just as one that fails to load does.
    return stream->Open(file_name) ? InstanceStyleSheetStream(stream) : nullptr;
}

StyleSheet* Factory::InstanceStyleSheetStream(Stream* stream)
{
    auto style_sheet = Adopt(new StyleSheet);
    // On failure the adopted reference releases the half-loaded sheet; on success Release hands it
    // to the caller.
    return style_sheet->LoadStyleSheet(stream) ? style_sheet.Release() : nullptr;
}

void Factory::ClearStyleSheetCache()
{
    StyleSheetFactory::ClearStyleSheetCache();
}

void Factory::ClearTemplateCache()
{
    TemplateCache::Clear();
}

} // namespace Folio::Core
