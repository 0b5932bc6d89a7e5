#pragma once

#include "platform/engine/base/Scheduler.h"

/// The clock of timed events. It counts frame times in units of ten seconds; what a frame brings beyond a unit is
/// dropped.
class LocalyticsUpdater : public pelio2d::Object {
public:
    static LocalyticsUpdater* shared();

    /// From zero, also while it runs.
    void _runTimeEvent();
    /// Stops, and keeps the count.
    void _endTimeEvent();
    int _resTime() const { return units; }

    virtual void update(float seconds);

private:
    float accumulated = 0;
    int units = 0;
    /// The scheduler that was in force when the clock started; null while it stands.
    pelio2d::Ref<pelio2d::Scheduler> joined;
};
