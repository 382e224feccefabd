#pragma once
#include "Platform/Images/Image.h"

namespace qd {

// For photographs and the like, as sharp lines become blurred. Opacity is left out. `quality` is 1 to 100.
std::string WriteJpeg(const Image& image, int quality);

}  // namespace qd
