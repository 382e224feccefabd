// Pictures that the tool draws itself from scenes written as text. See `Content/Pictures/README.md`.
#pragma once
#include "Content/Tool/ContentBuilder.h"
#include "Platform/Images/Image.h"
#include <filesystem>
#include <optional>

namespace qd {

// Returns a job for each picture that the file `list` names. `read` returns the text of a source file.
std::vector<ContentJob> FindDrawnPictures(
    const std::string& list, const std::function<std::string(const std::string& path)>& read);

// Writes RGBA pixels with fewer shades of colour. Nobody sees the difference, and the file becomes a third smaller.
// `step` is the distance between two shades.
std::string WriteSmallPng(Image image, int step = 4);
// Gives each pixel the colour of its left neighbour if the two differ by `most` or less. Nobody sees the difference,
// and the file becomes a third smaller.
Image MergeSimilarPixels(Image image, int most);
std::string WriteIcon(Image image);  // like `WriteSmallPng`, but also with fewer steps of opacity

// For large opaque pictures without sharp lines.
std::string WriteJpeg(const Image& image);

// Scales a picture to another size. Each new pixel is the mean of the old pixels that it covers, weighted by their
// alpha.
Image Resized(const Image& image, int width, int height);

// A picture is drawn so that this point lies at its object's position. In pixels from the picture's upper left corner.
struct HotSpot {
    int X = 0, Y = 0;
    bool operator==(const HotSpot&) const = default;
};
// The hot spot is stored in the PNG file itself, in its chunk "oFFs".
std::string WithHotSpot(const std::string& png, HotSpot spot);
std::optional<HotSpot> HotSpotOf(std::string_view png);

}  // namespace qd
