#pragma once

#include "base/Describe.h"
#include "base/Listeners.h"

#include <string>

namespace vorlan {

enum class ShowResult { Failed, Skipped, Finished };
VORLAN_DESCRIBE_ENUM(ShowResult, Failed, Skipped, Finished)

// Whoever pays for advertisements and brings their videos. Each kind of video has a place of its own, by name.
class AdvertisementService {
public:
    virtual ~AdvertisementService() = default;

    virtual void Initialise(const std::string& gameId) = 0;
    virtual bool IsReady(const std::string& placement) const = 0;
    virtual void Show(const std::string& placement) = 0;

    Listeners<const std::string&> OnReady;  // there is a video for this place now
    Listeners<const std::string&, ShowResult> OnFinished;
};

}  // namespace vorlan
