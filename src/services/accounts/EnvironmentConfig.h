#pragma once

#include "base/ToEnum.h"

#include <string>
#include <vector>

namespace vorlan {

// Whom a build of the game is for.
enum class BuildEnvironment { None, Development, Testing, Production };
VORLAN_DESCRIBE_ENUM(BuildEnvironment, None, Development, Testing, Production)

// Title data that differs between environments: each record serves one.
struct EnvironmentConfig {
    std::string Env;

    BuildEnvironment Environment() const { return ToEnum<BuildEnvironment>(Env).value_or(BuildEnvironment::None); }
};
VORLAN_DESCRIBE(EnvironmentConfig, (), (Env))

template <class Record>
struct EnvironmentConfigHolder {
    std::vector<Record> Config;

    const Record* GetEnvironmentConfig(BuildEnvironment environment) const {
        for (const Record& record : Config)
            if (record.Environment() == environment) return &record;
        return nullptr;
    }

    BOOST_DESCRIBE_CLASS(EnvironmentConfigHolder, (), (Config), (), ())
};

}  // namespace vorlan
