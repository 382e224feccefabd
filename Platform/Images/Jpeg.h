#pragma once
#include "Platform/Images/Image.h"

namespace qd {

// For photographs and similar pictures, since sharp lines become blurred. Opacity isn't written. `quality` is from 1 to
// 100.
std::string WriteJpeg(const Image& image, int quality);

}  // namespace qd
