#pragma once

#include <string>
#include <vector>

namespace vorlan::accounts {

// The statements that lead from one version of the tables to the next, beginning with none at all.
std::vector<std::vector<std::string>> SchemaSteps(bool forPostgres);

}  // namespace vorlan::accounts
