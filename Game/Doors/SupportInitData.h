#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

enum class ReviewResultType { Completed, Closed, BackButton };

// Lets the player write to the support. If `onReviewed` is set, the text is a review of the game: the dialog also asks
// for a rating, and the call gets the result once.
struct SupportInitData : DialogInitProperties {
    explicit SupportInitData(Ref<CallWith<ReviewResultType>> onReviewed = nullptr)
        : OnReviewed(std::move(onReviewed)) {}
    const Ref<CallWith<ReviewResultType>> OnReviewed;  // null if it isn't a review
};

}  // namespace qd
