#include "document/text/FontFace.h"

#include "document/text/FontFaceHandle.h"
#include "document/text/OpenType.h"
#include "document/values/Log.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include <algorithm>
#include <cstddef>

namespace Folio::Core {
namespace {

/// About as many as two pages have texts, so that turning back draws no glyph again.
constexpr ptrdiff_t most_unused_handles = 32;

} // namespace

FontFace::FontFace(FT_FaceRec_* face, Font::Style style, Font::Weight weight, std::unique_ptr<byte[]> data)
    : data(std::move(data)), face(face), style(style), weight(weight)
{
}

FontFace::~FontFace()
{
    for (const KnownHandle& known : handles)
        known.handle->ForgetFace();
    handles.clear();
    open_type.reset();
    FT_Done_Face(face);
}

FontFaceHandle* FontFace::GetHandle(const String& charset, int size, const FontFaceList& substitutes)
{
    const auto known = FindHandle(charset, size, substitutes);
    if (known != handles.end()) {
        std::rotate(known, known + 1, handles.end());
        return Share(handles.back().handle.Get()).Release();
    }

    SharedReference<FontFaceHandle> substitute;
    if (!substitutes.empty())
        substitute = Adopt(substitutes[0]->GetHandle(charset, size, {substitutes.begin() + 1, substitutes.end()}));
    if (!open_type)
        open_type = std::make_unique<OpenType>(face);
    auto handle = Adopt(new FontFaceHandle);
    if (!handle->Initialise(face, *open_type, charset, size, substitute))
        return substitute.Release();
    DropUnusedHandles();
    handles.push_back({size, handle, substitutes});
    return handle.Release();
}

FontFace::HandleList::iterator FontFace::FindHandle(const String& charset, int size, const FontFaceList& substitutes)
{
    const auto find = [&](auto has_characters) {
        return std::find_if(handles.begin(), handles.end(), [&](const KnownHandle& known) {
            return known.size == size && known.substitutes == substitutes && has_characters(*known.handle);
        });
    };
    const auto same = find([&](const FontFaceHandle& handle) { return handle.GetRawCharset() == charset; });
    UnicodeRangeList ranges;
    if (same != handles.end() || handles.empty() || !UnicodeRange::BuildList(ranges, charset))
        return same;
    return find([&](const FontFaceHandle& handle) {
        return std::all_of(ranges.begin(), ranges.end(),
                           [&](const UnicodeRange& range) { return range.IsContained(handle.GetCharset()); });
    });
}

/// A text that changes often may need other characters each time.
void FontFace::DropUnusedHandles()
{
    const auto is_unused = [](const KnownHandle& known) { return known.handle->GetReferenceCount() == 1; };
    auto surplus = std::count_if(handles.begin(), handles.end(), is_unused) - most_unused_handles;
    for (auto known = handles.begin(); surplus > 0;) {
        if (is_unused(*known)) {
            known = handles.erase(known);
            --surplus;
        } else {
            ++known;
        }
    }
}

} // namespace Folio::Core
