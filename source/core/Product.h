#pragma once

#include "platform/package/Value.h"

#include <string>
#include <vector>

/// What the engine does differently from product to product. No other code knows one by its id.
///
/// The property list `KavoInfo.plist` is read anew at every call. Packages that are older than a key get the value in
/// `Product.cpp`.
namespace zu::Product {

/// A property list of the package, or the newer one of an update. An update's without the required keys doesn't count.
pelio2d::Value newestList(const std::string& name, const std::vector<const char*>& requiredKeys);
/// All of `KavoInfo.plist`.
pelio2d::Value properties();
/// Tells `Shared` the properties that it holds. Raises `std::runtime_error` when a key is missing.
void readProperties();

/// The book's name at the content service, for the menu's updates.
std::string menuUpdaterKey();
/// Where a page leads that has downloaded the whole book. Empty: nowhere.
std::string pageAfterDownload();
/// Buttons and boards slide quickly, without a swing.
bool hasPlainMoves();

} // namespace zu::Product
