/*
 * Tells whether a given switch of the match's logger is on; without a logger, none is.
 */
#include "sim/frame/SystemLogger.h"

#include "sim/frame/Frame.h"

namespace vorlan::sim {

bool LogEnabled(const Frame& frame, bool SystemLogger::* system) {
    const SystemLogger* logger = frame.RuntimeConfig().SystemLogger.Instance();
    return logger && logger->*system;
}

}  // namespace vorlan::sim
