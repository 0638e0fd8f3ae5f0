/*
 * Draws whole numbers weighted towards the lower end, and looks up log switches in the match's
 * logger asset.
 */
#include "sim/frame/SimMethods.h"

#include "sim/tuning/SystemLogger.h"

namespace vorlan::sim {

Fixed RandomBiasedLowerRange(Frame& frame, Fixed min, Fixed max) {
    // Two draws lie close together more often than far apart, which favours min. From 1 to 3,
    // draws of 0.9 and 0.2 give 0.7 * 3 + 1 = 3.1, so 3.
    Fixed first = frame.RandomFixed(0, 1);
    Fixed second = frame.RandomFixed(0, 1);
    return FixedMath::Abs(FixedMath::Floor(FixedMath::Abs(first - second) * (max - min + 1) + min));
}

bool LogEnabled(const Frame& frame, bool SystemLogger::* system) {
    const SystemLogger* logger = frame.RuntimeConfig().SystemLogger.Instance();
    return logger && logger->*system;
}

}  // namespace vorlan::sim
