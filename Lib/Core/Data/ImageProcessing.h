// Small work with pictures and files: what a player's own picture goes through, and what is shown before any content is
// there.
#pragma once
#include "Platform/Images/Image.h"

namespace qd {

class TextureWidget;

namespace ImageProcessing {
Image SquareCropAndCenterImage(const Image& image);
std::string EncodeByteArrayToBase64(std::string_view bytes);
[[nodiscard]] bool Base64StringToTexture(std::string_view text, Image& image);  // the text holds a PNG or JPEG file
// Reads a picture whose pixels the game looks at; logs what goes wrong.
[[nodiscard]] bool ReadBuiltInImage(std::string_view path, Image& image);
[[nodiscard]] bool WriteBytesToDisk(std::string_view name, std::string_view bytes);  // among the player's own files
}  // namespace ImageProcessing

namespace DiskFileLoader {
// Reads one of the files that came with the program. Empty when there is none.
std::string LoadBytesFromDisk(std::string_view name);
}  // namespace DiskFileLoader

// Gives a widget a picture. One that can't be read is logged and leaves the widget as it is.
void LoadUITextureFromBytes(std::string_view bytes, TextureWidget& widget);

}  // namespace qd
