// For pictures that players upload, and for pictures that are shown before any content is loaded.
#pragma once
#include "Platform/Images/Image.h"

namespace qd {

class TextureWidget;

namespace ImageProcessing {
Image SquareCropAndCenterImage(const Image& image);
std::string EncodeByteArrayToBase64(std::string_view bytes);
[[nodiscard]] bool Base64StringToTexture(std::string_view text, Image& image);  // decodes a PNG or JPEG file
// Reads the pixels of a picture that the client was built with. Errors are logged.
[[nodiscard]] bool ReadBuiltInImage(std::string_view path, Image& image);
// writes into the folder with the player's own files
[[nodiscard]] bool WriteBytesToDisk(std::string_view name, std::string_view bytes);
}  // namespace ImageProcessing

namespace DiskFileLoader {
// Reads a file that was installed with the client, or returns "".
std::string LoadBytesFromDisk(std::string_view name);
}  // namespace DiskFileLoader

// If the picture can't be read, an error is logged and the widget doesn't change.
void LoadUITextureFromBytes(std::string_view bytes, TextureWidget& widget);

}  // namespace qd
