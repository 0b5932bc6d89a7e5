#pragma once

#include "document/style/StyleName.h"

#include <map>
#include <string>

namespace Folio::Core {

// The names of style properties, of the keywords of "direction" and of event types, made once, so
// that code compares and looks up names without repeating their texts. They exist before any other
// global of the program is built: a global may use them in its own constructor.
// clang-format off
#define FOLIO_STYLE_NAMES(NAME) \
    NAME(MARGIN_TOP, "margin-top") NAME(MARGIN_RIGHT, "margin-right") NAME(MARGIN_BOTTOM, "margin-bottom") \
    NAME(MARGIN_LEFT, "margin-left") NAME(MARGIN, "margin") \
    NAME(PADDING_TOP, "padding-top") NAME(PADDING_RIGHT, "padding-right") NAME(PADDING_BOTTOM, "padding-bottom") \
    NAME(PADDING_LEFT, "padding-left") NAME(PADDING, "padding") \
    NAME(BORDER_TOP_WIDTH, "border-top-width") NAME(BORDER_RIGHT_WIDTH, "border-right-width") \
    NAME(BORDER_BOTTOM_WIDTH, "border-bottom-width") NAME(BORDER_LEFT_WIDTH, "border-left-width") \
    NAME(BORDER_WIDTH, "border-width") \
    NAME(BORDER_TOP_COLOR, "border-top-color") NAME(BORDER_RIGHT_COLOR, "border-right-color") \
    NAME(BORDER_BOTTOM_COLOR, "border-bottom-color") NAME(BORDER_LEFT_COLOR, "border-left-color") \
    NAME(BORDER_COLOR, "border-color") \
    NAME(BORDER_TOP, "border-top") NAME(BORDER_RIGHT, "border-right") NAME(BORDER_BOTTOM, "border-bottom") \
    NAME(BORDER_LEFT, "border-left") \
    NAME(DISPLAY, "display") NAME(POSITION, "position") NAME(TOP, "top") NAME(RIGHT, "right") \
    NAME(BOTTOM, "bottom") NAME(LEFT, "left") NAME(LTR, "ltr") NAME(RTL, "rtl") NAME(FLOAT, "float") \
    NAME(CLEAR, "clear") NAME(Z_INDEX, "z-index") NAME(WIDTH, "width") NAME(MIN_WIDTH, "min-width") \
    NAME(MAX_WIDTH, "max-width") NAME(HEIGHT, "height") NAME(MIN_HEIGHT, "min-height") \
    NAME(MAX_HEIGHT, "max-height") NAME(LINE_HEIGHT, "line-height") NAME(VERTICAL_ALIGN, "vertical-align") \
    NAME(OVERFLOW_X, "overflow-x") NAME(OVERFLOW_Y, "overflow-y") NAME(CLIP, "clip") \
    NAME(VISIBILITY, "visibility") NAME(BACKGROUND_COLOR, "background-color") NAME(BACKGROUND, "background") \
    NAME(COLOR, "color") NAME(FONT_FAMILY, "font-family") NAME(FONT_CHARSET, "font-charset") \
    NAME(FONT_STYLE, "font-style") NAME(FONT_WEIGHT, "font-weight") NAME(FONT_SIZE, "font-size") \
    NAME(FONT, "font") NAME(TEXT_ALIGN, "text-align") NAME(DIRECTION, "direction") \
    NAME(UNICODE_BIDI, "unicode-bidi") \
    NAME(TEXT_DECORATION, "text-decoration") NAME(TEXT_TRANSFORM, "text-transform") \
    NAME(WHITE_SPACE, "white-space") NAME(CURSOR, "cursor") NAME(DRAG, "drag") NAME(TAB_INDEX, "tab-index") \
    NAME(SCROLLBAR_MARGIN, "scrollbar-margin") \
    NAME(PERSPECTIVE, "perspective") NAME(PERSPECTIVE_ORIGIN, "perspective-origin") \
    NAME(PERSPECTIVE_ORIGIN_X, "perspective-origin-x") NAME(PERSPECTIVE_ORIGIN_Y, "perspective-origin-y") \
    NAME(TRANSFORM, "transform") NAME(TRANSFORM_ORIGIN, "transform-origin") \
    NAME(TRANSFORM_ORIGIN_X, "transform-origin-x") NAME(TRANSFORM_ORIGIN_Y, "transform-origin-y") \
    NAME(TRANSFORM_ORIGIN_Z, "transform-origin-z") NAME(OPACITY, "opacity") \
    NAME(MOUSEDOWN, "mousedown") NAME(MOUSESCROLL, "mousescroll") NAME(MOUSEOVER, "mouseover") \
    NAME(MOUSEOUT, "mouseout") NAME(FOCUS, "focus") NAME(BLUR, "blur") NAME(KEYDOWN, "keydown") \
    NAME(MOUSEUP, "mouseup") NAME(CLICK, "click") NAME(DRAGSTART, "dragstart") NAME(DRAGOVER, "dragover") \
    NAME(LOAD, "load") NAME(UNLOAD, "unload") NAME(KEYUP, "keyup") NAME(TEXTINPUT, "textinput") \
    NAME(MOUSEMOVE, "mousemove") NAME(DRAGMOVE, "dragmove") NAME(DBLCLICK, "dblclick") \
    NAME(DRAGDROP, "dragdrop") NAME(DRAGOUT, "dragout") NAME(DRAGEND, "dragend") NAME(RESIZE, "resize") \
    NAME(EVERYFRAME, "everyframe") NAME(END, "end")
// clang-format on

#define FOLIO_DECLARE_NAME(constant, text) extern const StyleName constant;
FOLIO_STYLE_NAMES(FOLIO_DECLARE_NAME)
#undef FOLIO_DECLARE_NAME

/// Text entities that style sheets define with "@entity", for every document of the process. The
/// first definition of a name stays.
extern std::map<std::string, std::string> userDefinedEntities;

} // namespace Folio::Core
