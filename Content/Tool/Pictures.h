// Pictures that the tool draws itself from scenes in text. See `Content/Pictures/README.md`.
#pragma once
#include "Content/Tool/ContentBuilder.h"
#include "Platform/Images/Image.h"
#include <filesystem>
#include <optional>

namespace qd {

// The jobs of `Pictures/pictures.json`, whose scenes lie in its folder. `read` gives a source's text.
std::vector<ContentJob> FindDrawnPictures(
    const std::string& list, const std::function<std::string(const std::string& path)>& read);

// Writes RGBA pixels without the lowest bits of their colours, which nobody sees and which take a third of the file.
// `step` is the difference between one shade and the next.
std::string WriteSmallPng(Image image, int step = 4);
// Gives a pixel the colour of the one to its left if they hardly differ. This isn't visible, and makes the file smaller
// by a third.
Image WithRuns(Image image, int most);
std::string WriteIcon(Image image);  // like `WriteSmallPng`, but with fewer shades of opacity

// Suits large opaque pictures without sharp lines.
std::string WriteJpeg(const Image& image);

// Makes a picture of another size. Each pixel is the mean of those that it covers, weighed by their alpha.
Image Resized(const Image& image, int width, int height);

// The point of a picture that is drawn at its object's position, in pixels from the upper left.
struct HotSpot {
    int X = 0, Y = 0;
    bool operator==(const HotSpot&) const = default;
};
// Writes the hot spot into the PNG file itself, as the place of the picture (chunk "oFFs"), and reads it from there.
std::string WithHotSpot(const std::string& png, HotSpot spot);
std::optional<HotSpot> HotSpotOf(std::string_view png);

}  // namespace qd
