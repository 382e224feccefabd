#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

enum class ReviewResultType { Completed, Closed, BackButton };

// A dialog in which the player writes to the support team. With `onReviewed`, the player is asked for a review and a
// rating of the game instead, and `onReviewed` is called once with the result.
struct SupportInitData : DialogInitProperties {
    explicit SupportInitData(Ref<CallWith<ReviewResultType>> onReviewed = nullptr)
        : OnReviewed(std::move(onReviewed)) {}
    const Ref<CallWith<ReviewResultType>> OnReviewed;  // null if it isn't a review
};

}  // namespace qd
