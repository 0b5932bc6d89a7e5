#pragma once

/// The tags by which the share button and the share menu tell their items' sites.
namespace zu::shareTag {

constexpr int facebook = 1, twitter = 2, pinterest = 3, instagram = 4, mail = 5;

} // namespace zu::shareTag
