#pragma once

namespace vorlan {

// VPNs, trains and hotels may lose longer ones, and tell nobody. In bytes, with the heads of IP and what it carries.
inline constexpr int LongestPacket = 1000;

}  // namespace vorlan
