/*
 * Turns RCSS text into declarations at the nodes of a selector tree, or into a bare dictionary of
 * properties. Parse takes turns: it reads selectors up to "{", lets ReadProperties use up the
 * block with its "}", and then hangs the declarations at the node that each selector leads to. All
 * text comes through FindToken, ReadCharacter and FillBuffer, which share one buffer, one position
 * and one line count, so the order of calls is the order of the text.
 */
#include "document/style/StyleSheetParser.h"

#include "document/style/PropertyDictionary.h"
#include "document/style/StyleNames.h"
#include "document/style/StyleSheetFactory.h"
#include "document/style/StyleSheetNode.h"
#include "document/style/StyleSheetSpecification.h"
#include "document/text/FontDatabase.h"
#include "document/values/Log.h"
#include "document/values/SharedReference.h"
#include "document/values/StreamMemory.h"
#include "document/values/StringUtilities.h"

#include <algorithm>
#include <cstring>

namespace Folio::Core {
namespace {

constexpr std::size_t BLOCK_SIZE = 4092;

// Trees of selectors are walked and destroyed recursively, so a file must not make them too deep.
constexpr std::size_t MAX_SELECTOR_PARTS = 1000;

/// A compound selector, taken apart.
struct Compound {
    String tag;
    String id;
    StringList classes;
    StringList structural_pseudo_classes;
    StringList pseudo_classes;
    // Holds "font-face" or "entity" only; any other at-rule ends up in the tag.
    String at_rule;
};

Compound ReadCompound(const String& text)
{
    Compound compound;
    const char* piece = text.CString();
    while (*piece) {
        // The search starts behind the first character, so that a leading mark doesn't end its own
        // piece: "div.menu:hover" falls into "div", ".menu" and ":hover".
        const char* end = piece + 1 + std::strcspn(piece + 1, "#.:@");
        const String whole(piece, end);
        const String name(piece + 1, end);
        switch (*piece) {
        case '#':
            compound.id = name;
            break;
        case '.':
            compound.classes.push_back(name);
            break;
        // Only names that the factory knows are filed as structural. FindNode relies on this,
        // since GetChildNode answers null for an unknown structural pseudo-class.
        case ':':
            (StyleSheetFactory::GetSelector(name) ? compound.structural_pseudo_classes : compound.pseudo_classes)
                .push_back(name);
            break;
        case '@':
            if (name == "font-face" || name == "entity") {
                compound.at_rule = name;
                break;
            }
            [[fallthrough]];
        default:
            compound.tag = whole;
        }
        piece = end;
    }

    // However a compound is written, it leads to the same node.
    for (StringList* names : {&compound.classes, &compound.structural_pseudo_classes, &compound.pseudo_classes})
        std::sort(names->begin(), names->end());
    return compound;
}

StyleSheetNode* FindNode(StyleSheetNode* node, const Compound& compound)
{
    // Each step moves `node` itself one level down and makes the child if there is none. The order
    // of the calls below is the order of kinds in the tree; another order would lead equal
    // selectors to different nodes. So ".b.a:hover" becomes tag "" > class a > class b >
    // pseudo-class hover.
    const auto descend = [&node](const StringList& names, StyleSheetNode::NodeType type) {
        for (const String& name : names)
            node = node->GetChildNode(name, type);
    };
    // Done for an empty tag too, because every compound has to start with a tag node.
    descend({compound.tag}, StyleSheetNode::TAG);
    if (!compound.id.Empty())
        descend({compound.id}, StyleSheetNode::ID);
    descend(compound.classes, StyleSheetNode::CLASS);
    descend(compound.structural_pseudo_classes, StyleSheetNode::STRUCTURAL_PSEUDO_CLASS);
    descend(compound.pseudo_classes, StyleSheetNode::PSEUDO_CLASS);
    return node;
}

/// Reads a declaration that an at-rule can't do without.
bool ReadParameter(String& text, const PropertyDictionary& properties, const char* rule, const char* name)
{
    const Property* property = properties.GetProperty(name);
    text = property ? property->Get<String>() : String();
    if (text.Empty())
        Log::Message(Log::Warning, "Invalid @%s specification - %s %s", rule, property ? "invalid" : "missing", name);
    return !text.Empty();
}

bool LoadFontFace(const PropertyDictionary& properties)
{
    String source;
    if (!ReadParameter(source, properties, "font-face", "src"))
        return false;

    const Property* family_property = properties.GetProperty(FONT_FAMILY);
    const String family = family_property ? family_property->Get<String>() : String();
    if (!(family.Empty() ? FontDatabase::LoadFontFace(source) : FontDatabase::LoadFontFace(source, family)))
        Log::Message(Log::Warning, "Can't load font %s", source.CString());
    // True means that the rule named a source, even if the font could not be loaded.
    return true;
}

bool DefineEntity(const PropertyDictionary& properties)
{
    String name;
    String value;
    if (!ReadParameter(name, properties, "entity", "name") || !ReadParameter(value, properties, "entity", "value"))
        return false;

    userDefinedEntities.emplace(name.CString(), value.CString());
    return true;
}

} // namespace

int StyleSheetParser::Parse(StyleSheetNode* node, Stream* source)
{
    stream = source;
    // A drive written as "C|" in the URL shows up as "C:" in warnings.
    stream_file_name = source->GetSourceURL().GetURL().Replace("|", ":");
    line_number = 0;

    int rule_count = 0;
    String selectors;
    while (FindToken(selectors, "{")) {
        PropertyDictionary properties;
        ReadProperties(properties);

        StringList selector_list;
        StringUtilities::ExpandString(selector_list, selectors);
        for (const String& selector : selector_list)
            ImportProperties(node, selector, properties, rule_count);
        // Counts blocks, not selectors: all selectors of one block get the same number, and a
        // later block gets a higher one, which lets it win.
        ++rule_count;
    }
    return rule_count;
}

bool StyleSheetParser::ParseProperties(PropertyDictionary& properties, const String& text, const String& place)
{
    stream_file_name = place;
    // Keeps the stream alive while ReadProperties reads through the plain pointer in `stream`.
    const auto text_stream = Adopt(new StreamMemory(text.CString(), text.Length()));
    stream = text_stream.Get();
    return ReadProperties(properties);
}

bool StyleSheetParser::ReadProperties(PropertyDictionary& properties)
{
    const char* const file = stream_file_name.CString();
    // FindToken empties the name by itself, but the value is only read after a ":". Left
    // uncleared, the value of the last declaration would look like an unfinished one at the end of
    // the text.
    for (String name, value;; value.Clear()) {
        const char after_name = FindToken(name, ":;}");
        // For "color: red; }" the first round ends with ";" and parses the pair; the second finds
        // an empty name ended by "}" and leaves. Quotes matter for values only, where a ";" may be
        // part of a string.
        const char end = after_name == ':' ? FindToken(value, ";}", Quotes::KeepTogether) : after_name;
        // The usual end for a "style" attribute, and no fault as long as nothing is left over.
        if (end == 0) {
            if (!name.Empty() || !value.Empty())
                Log::Message(Log::Warning, "Invalid property declaration at %s:%d", file, line_number);
            return true;
        }

        if (after_name != ':') {
            // An empty name comes from a spare ";" or from the "}" that closes the block, and
            // neither deserves a warning.
            if (!name.Empty())
                Log::Message(Log::Warning,
                             end == ';' ? "Found name with no value parsing property declaration '%s' at %s:%d"
                                        : "End of rule encountered while parsing property declaration '%s' at %s:%d",
                             name.CString(), file, line_number);
        } else if (end == '}') {
            Log::Message(Log::Warning,
                         "End of rule encountered while parsing property declaration '%s: %s;' in %s: %d.",
                         name.CString(), value.CString(), file, line_number);
        } else if (!StyleSheetSpecification::ParsePropertyDeclaration(properties, name, value, stream_file_name,
                                                                      line_number)) {
            Log::Message(Log::Warning, "Syntax error parsing property declaration '%s: %s;' in %s: %d.", name.CString(),
                         value.CString(), file, line_number);
        }
        if (end == '}')
            return true;
    }
}

bool StyleSheetParser::ImportProperties(StyleSheetNode* node, const String& selector,
                                        const PropertyDictionary& properties, int rule_number)
{
    StringList items;
    // The indentation of a selector that goes on in the next line may be made of tabs.
    StringUtilities::ExpandString(items, selector.Replace("\t", " "), ' ');
    // An empty item would be read as a compound for any tag and so ask for one more ancestor.
    items.erase(std::remove_if(items.begin(), items.end(), [](const String& item) { return item.Empty(); }),
                items.end());
    if (items.empty())
        return false;

    std::size_t parts = 0;
    for (const String& item : items) {
        const Compound compound = ReadCompound(item);
        // An at-rule is carried out at once, and its declarations don't go into the tree.
        if (!compound.at_rule.Empty())
            return compound.at_rule == "entity" ? DefineEntity(properties) : LoadFontFace(properties);

        // The 2 stands for the tag and a possible id, so "div.menu p:hover" counts as 3 + 3 = 6
        // parts. The limit is tested before FindNode makes nodes for the compound.
        parts +=
            2 + compound.classes.size() + compound.structural_pseudo_classes.size() + compound.pseudo_classes.size();
        if (parts > MAX_SELECTOR_PARTS) {
            Log::Message(Log::Warning, "Selector too long at %s:%d", stream_file_name.CString(), line_number);
            return false;
        }
        node = FindNode(node, compound);
    }
    node->ImportProperties(properties, rule_number);
    return true;
}

/// Reads up to one of the terminators, which it answers; 0 at the end of the text.
char StyleSheetParser::FindToken(String& token, const char* terminators, Quotes quotes)
{
    token.Clear();
    bool in_quotes = false;
    char previous = 0;
    char terminator = 0;
    for (char character; ReadCharacter(character); previous = character) {
        // strchr also finds the zero at the end of the terminators, so a zero character in the
        // text would pass for one without the test.
        if (!in_quotes && character != 0 && std::strchr(terminators, character)) {
            terminator = character;
            break;
        }
        token += character;
        // In "a/"b;c" the middle quote follows a "/" and doesn't close the string, so the ";"
        // stays in the token. The quotes and the "/" stay in it as well.
        if (character == '"' && quotes == Quotes::KeepTogether && !(in_quotes && previous == '/'))
            in_quotes = !in_quotes;
    }
    token = StringUtilities::StripWhitespace(token);
    return terminator;
}

/// The next character that is neither a line feed nor part of a comment.
bool StyleSheetParser::ReadCharacter(char& character)
{
    bool in_comment = false;
    while (FillBuffer(1)) {
        character = parse_buffer[parse_buffer_position];
        const auto is_pair = [&](char second) {
            // FillBuffer may move the unread text to the front, so the position has to be looked
            // up after the call.
            return FillBuffer(2) && parse_buffer[parse_buffer_position + 1] == second;
        };

        // Tested first, so that line feeds inside comments are counted too.
        if (character == '\n') {
            ++line_number;
        } else if (in_comment) {
            if (character == '*' && is_pair('/')) {
                in_comment = false;
                ++parse_buffer_position;
            }
        } else if (character == '/' && is_pair('*')) {
            in_comment = true;
            ++parse_buffer_position;
        } else {
            ++parse_buffer_position;
            return true;
        }
        ++parse_buffer_position;
    }
    return false;
}

/// Reads on until that many unread characters are at hand; false when the stream has no more.
bool StyleSheetParser::FillBuffer(std::size_t characters)
{
    while (parse_buffer.Length() < parse_buffer_position + characters) {
        // Drops what has been read. At position 4091 of 4092 a request for two characters keeps
        // the last one and reads on behind it, so Read has to append to the buffer.
        parse_buffer.Erase(0, parse_buffer_position);
        parse_buffer_position = 0;
        // A read that brings nothing counts as the end too, or the loop would never stop.
        if (stream->IsEOS() || stream->Read(parse_buffer, BLOCK_SIZE) == 0)
            return false;
    }
    return true;
}

} // namespace Folio::Core
