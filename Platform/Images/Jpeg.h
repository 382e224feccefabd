#pragma once
#include "Platform/Images/Image.h"

namespace qd {

// Returns a JPEG file. This format suits photographs. It blurs sharp lines, and has no opacity. `quality` is from 1 to
// 100.
std::string WriteJpeg(const Image& image, int quality);

}  // namespace qd
