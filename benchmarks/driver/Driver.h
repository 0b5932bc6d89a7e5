#pragma once

#include <vector>

double median(std::vector<double> values);

/// Of the calling thread alone: other programs on the machine don't count.
double threadSeconds();

/// What the GL driver has done since the last look.
struct Driver {
    double seconds = 0;
    int drawCalls = 0;

    static Driver take();
};
