#pragma once

/// Points of the scene are pairs in scripts: (x, y), of any numbers.
void registerPointConverter();
