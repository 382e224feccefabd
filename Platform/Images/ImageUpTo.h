#pragma once
#include "Platform/Images/Image.h"

namespace qd {

// As `ReadImage`, for pictures that strangers send: a picture that is wider or higher than `longestSide` is refused
// before it takes memory.
[[nodiscard]] bool ReadImageUpTo(int longestSide, std::string_view file, Image& image, std::string* problem = nullptr);

}  // namespace qd
