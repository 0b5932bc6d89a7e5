#pragma once

#include "document/text/Font.h"
#include "document/values/SharedReference.h"
#include "document/values/String.h"
#include "document/values/Types.h"

#include <memory>
#include <vector>

class OpenType;
struct FT_FaceRec_;

namespace Folio::Core {

class FontFace;
class FontFaceHandle;

/// Each one stands in for the letters that those before it lack.
using FontFaceList = std::vector<FontFace*>;

/// One font file: a style and a weight of a family, with a handle for each size and set of characters in use. Some of
/// those that were in use stay, until others take their place.
class FontFace {
public:
    /// Takes over the face, which reads its data in place for as long as it lives. Data of somebody else is left empty.
    FontFace(FT_FaceRec_* face, Font::Style style, Font::Weight weight, std::unique_ptr<byte[]> data);
    ~FontFace();
    FontFace(const FontFace&) = delete;
    FontFace& operator=(const FontFace&) = delete;

    Font::Style GetStyle() const { return style; }
    Font::Weight GetWeight() const { return weight; }

    /// With one reference for the caller; null for a character set that can't be read. A handle that has more
    /// characters than asked for will do. Characters that the face lacks come from the substitutes.
    FontFaceHandle* GetHandle(const String& charset, int size, const FontFaceList& substitutes);

private:
    struct KnownHandle {
        int size; // that was asked for
        SharedReference<FontFaceHandle> handle;
        FontFaceList substitutes;
    };
    using HandleList = std::vector<KnownHandle>;

    HandleList::iterator FindHandle(const String& charset, int size, const FontFaceList& substitutes);
    void DropUnusedHandles();

    std::unique_ptr<byte[]> data;
    FT_FaceRec_* face;
    std::unique_ptr<OpenType> open_type;
    Font::Style style;
    Font::Weight weight;
    HandleList handles; // in the order of their last request
};

} // namespace Folio::Core
