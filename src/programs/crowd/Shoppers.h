#pragma once

#include <string>

namespace vorlan {

// Fifty players spend and earn without a pause while their server is killed again and again. With a PostgreSQL address
// there are two servers, and each player is served by both at once. Returns whether everything that was answered is
// there, and nothing counted twice.
bool ShopWhileServersDie(const std::string& database, int kills);

}  // namespace vorlan
