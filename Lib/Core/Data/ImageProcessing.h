// Helpers for the pictures that players choose for themselves, and for files that are shown before any content is
// loaded.
#pragma once
#include "Platform/Images/Image.h"

namespace qd {

class TextureWidget;

namespace ImageProcessing {
Image SquareCropAndCenterImage(const Image& image);
std::string EncodeByteArrayToBase64(std::string_view bytes);
[[nodiscard]] bool Base64StringToTexture(std::string_view text, Image& image);  // the text holds a PNG or JPEG file
// Reads a built-in picture for code that needs its pixels. Errors are logged.
[[nodiscard]] bool ReadBuiltInImage(std::string_view path, Image& image);
// writes into the folder of the player's files
[[nodiscard]] bool WriteBytesToDisk(std::string_view name, std::string_view bytes);
}  // namespace ImageProcessing

namespace DiskFileLoader {
// Reads one of the files that came with the program. Empty when there is none.
std::string LoadBytesFromDisk(std::string_view name);
}  // namespace DiskFileLoader

// Shows a picture in a widget. If the picture can't be read, this is logged and the widget stays as it is.
void LoadUITextureFromBytes(std::string_view bytes, TextureWidget& widget);

}  // namespace qd
