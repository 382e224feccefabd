#pragma once
#include "Platform/Images/Image.h"

namespace qd {

// Like `ReadImage`, for pictures from untrusted sources. A picture that is wider or higher than `longestSide` is
// refused before memory is allocated for it.
[[nodiscard]] bool ReadImageUpTo(int longestSide, std::string_view file, Image& image, std::string* problem = nullptr);

}  // namespace qd
