#pragma once

#include "document/values/String.h"

/// Numbers for property names.
///
/// Style looks properties up by name many times for every element, and passes sets of names down
/// the tree at each change. So each name gets a small number when it is first met, and keeps it as
/// long as the process runs: tables become arrays, and sets become bits. The properties of the
/// engine come first and have the lowest numbers.
namespace Folio::Core::PropertyNames {

constexpr int NONE = -1;

/// The number of a name, or NONE when it was never numbered.
int Find(const String& name);

/// The number of a name, which gets one now if it has none yet.
int Number(const String& name);

const String& Name(int number);

/// How many names have a number.
int Count();

/// The number at a place in the alphabetical order of all names, and the other way round.
int AtRank(int rank);
int Rank(int number);

} // namespace Folio::Core::PropertyNames
