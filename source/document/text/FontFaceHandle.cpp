#include "document/text/FontFaceHandle.h"

namespace Folio::Core {

FontFaceHandle::FontFaceHandle() = default;
FontFaceHandle::~FontFaceHandle() noexcept(false) = default;

void FontFaceHandle::OnReferenceDeactivate()
{
    delete this;
}

// A face without layout tables leaves texts as they are, and one without glyphs shows nothing of them.

WString FontFaceHandle::Subst(const WString& string) const
{
    return string;
}

int FontFaceHandle::GetStringWidth(const WString&, word) const
{
    return 0;
}

} // namespace Folio::Core
