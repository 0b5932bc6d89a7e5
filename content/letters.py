"""Finds the letters of a text that its fonts lack."""
import ctypes
import functools
import os
import re
import unicodedata
from collections import defaultdict

from PIL import ImageFont

# It keeps the GIL, since FreeType's objects are not thread-safe.
FREETYPE = ctypes.PyDLL("libfreetype.so.6")


class Font:
    """The letters of a font file; none if it is missing or damaged."""

    def __init__(self, path):
        library, self.face = ctypes.c_void_p(), ctypes.c_void_p()
        FREETYPE.FT_Init_FreeType(ctypes.byref(library))
        FREETYPE.FT_New_Face(library, os.fsencode(path), 0, ctypes.byref(self.face))

    def __contains__(self, letter):
        return FREETYPE.FT_Get_Char_Index(self.face, ctypes.c_ulong(ord(letter))) != 0


font = functools.lru_cache(maxsize=None)(Font)


def joined_forms():
    """The characters that pages draw for each Arabic letter, by its place in the word."""
    forms = defaultdict(list)
    for form in map(chr, (*range(0xFB50, 0xFE00), *range(0xFE70, 0xFEFD))):
        _, *letters = unicodedata.decomposition(form).split() or [""]
        if len(letters) == 1:
            forms[chr(int(letters[0], 16))].append(form)
    return dict(forms)


FORMS = joined_forms()


def lacking(texts, fonts, forms=()):
    """Which letters none of the fonts has, and the keys of the texts that need them."""
    letters, keys = {}, {}
    for key, text in texts.items():
        for letter in sorted(set(text)):
            if letter.isspace() or unicodedata.category(letter) == "Cf":
                continue
            drawn = forms[letter] if letter in forms else letter
            if not any(all(form in font for form in drawn) for font in fonts):
                letters[letter] = keys[key] = True
    return shortened(letters, 40, ""), shortened(keys, 5, ", ")


def shortened(items, most, between):
    return between.join([*list(items)[:most], *["…"] * (len(items) > most)])


def label_font(name, language):
    """The font that the engine takes for a label; the same as `getFont` in source/core/Utilities.cpp."""
    if language in ("zh", "ja"):
        return "zufonts/DroidSansFallback.ttf"
    return "zufonts/NotoSans-Regular.ttf" if language == "vi" and "RADodOzed" in name else name


def page_fonts(sheet, language, folder):
    """The fonts that a style sheet gives to a `body` with the language as its class."""
    files, families = defaultdict(list), {}
    for selectors, block in re.findall(r"([^{}]+){([^{}]*)}", re.sub(r"/\*.*?\*/", "", sheet, flags=re.S)):
        style = dict(re.findall(r"([\w-]+)\s*:\s*([^;]+?)\s*;", block))
        if selectors.strip() == "@font-face":
            path = os.path.join(folder, style["src"])
            if os.path.exists(path):
                files[style.get("font-family") or ImageFont.truetype(path).getname()[0]].append(path)
        elif "font-family" in style:
            families.update((selector.strip(), style["font-family"]) for selector in selectors.split(","))
    family = families.get("body." + language) or families.get("body", "")
    return [font(path) for name in family.split(",") for path in files[name.strip()]]
