#pragma once
#include "Platform/Images/Image.h"

namespace qd {

// Suits photographs, since sharp lines become blurred. Opacity is lost. `quality` is from 1 to 100.
std::string WriteJpeg(const Image& image, int quality);

}  // namespace qd
