#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

enum class ReviewResultType { Completed, Closed, BackButton };

// The player writes to the makers. A review of the game asks for a rating, too, and tells once what has come of it.
struct SupportInitData : DialogInitProperties {
    explicit SupportInitData(Ref<CallWith<ReviewResultType>> onReviewed = nullptr)
        : OnReviewed(std::move(onReviewed)) {}
    const Ref<CallWith<ReviewResultType>> OnReviewed;  // none: it is no review
};

}  // namespace qd
