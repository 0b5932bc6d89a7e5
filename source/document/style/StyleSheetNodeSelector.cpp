#include "document/style/StyleSheetNodeSelector.h"

namespace Folio::Core {

bool StyleSheetNodeSelector::IsNth(int a, int b, int count)
{
    // The arguments come from style sheets and may be huge.
    const long long distance = static_cast<long long>(count) - b;
    const long long n = a != 0 ? distance / a : distance;
    return n >= 0 && a * n + b == count;
}

} // namespace Folio::Core
