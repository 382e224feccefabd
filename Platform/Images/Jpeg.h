#pragma once
#include "Platform/Images/Image.h"

namespace qd {

// For pictures without holes and sharp lines; opacity is left out. Quality goes up to 100.
std::string WriteJpeg(const Image& image, int quality);

}  // namespace qd
