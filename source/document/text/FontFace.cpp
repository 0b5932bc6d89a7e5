#include "document/text/FontFace.h"

#include "document/text/FontFaceHandle.h"
#include "document/text/OpenType.h"
#include "document/values/Log.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>

namespace Folio::Core {

FontFace::FontFace(FT_FaceRec_* face, Font::Style style, Font::Weight weight, std::unique_ptr<byte[]> data)
    : data(std::move(data)), face(face), style(style), weight(weight)
{
}

FontFace::~FontFace()
{
    handles.clear();
    open_type.reset();
    FT_Done_Face(face);
}

FontFaceHandle* FontFace::GetHandle(const String& charset, int size)
{
    HandleList& alike = handles[size];
    if (FontFaceHandle* handle = FindHandle(alike, charset))
        return Share(handle).Release();

    if (!open_type)
        open_type = std::make_unique<OpenType>(face);
    auto handle = Adopt(new FontFaceHandle);
    if (!handle->Initialise(face, *open_type, charset, size))
        return nullptr;
    alike.push_back(handle);
    return handle.Release();
}

FontFaceHandle* FontFace::FindHandle(const HandleList& handles, const String& charset)
{
    const auto find = [&](auto has_characters) {
        const auto found = std::find_if(handles.begin(), handles.end(), has_characters);
        return found == handles.end() ? nullptr : found->Get();
    };
    if (FontFaceHandle* same = find([&](const auto& handle) { return handle->GetRawCharset() == charset; }))
        return same;

    UnicodeRangeList ranges;
    if (handles.empty() || !UnicodeRange::BuildList(ranges, charset))
        return nullptr;
    return find([&](const auto& handle) {
        return std::all_of(ranges.begin(), ranges.end(),
                           [&](const UnicodeRange& range) { return range.IsContained(handle->GetCharset()); });
    });
}

} // namespace Folio::Core
