#pragma once

namespace desktop {

/// Connects the share bridge to `pelio2d::Sharing`, the local stand-in for a sharing SDK, as a platform that can post
/// would connect it to the real one. Progress and outcome of each post are shown through `ShareUIHandler`.
void installSharePoster();

} // namespace desktop
