#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"

namespace qd {

// Knows up to what time the player has read their news feed.
class BaseFeedController : public BaseObjectController {
public:
    void OnPropertySet(std::string_view name, const Value& value) override {
        BaseObjectController::OnPropertySet(name, value);
        if (name == "lastRead" && !FromText(value.Text(), LastReadTime))
            throw BadLine("the time of the feed can't be read");
    }
    int64_t LastReadTime = 0;  // milliseconds since 1970
};

}  // namespace qd
