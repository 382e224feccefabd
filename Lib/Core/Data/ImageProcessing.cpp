/*
 * Converts pictures between encoded bytes, Base64 text and pixels, and reads and writes raw files.
 * The functions share nothing but a logger and report failure by false, an empty string or a log
 * entry. Files are written to the settings folder but read from "raw" in the content folder, so
 * the two don't form a pair.
 */
#include "Lib/Core/Data/ImageProcessing.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Files.h"
#include "Platform/Device/Paths.h"
#include "Platform/Widgets/Sprite.h"
#include "Platform/Widgets/TextureWidget.h"
#include <openssl/evp.h>

namespace qd {

static constexpr Logger pictureLog{"ImageProcessing"};

Image ImageProcessing::SquareCropAndCenterImage(const Image& image) {
    // A picture of 5 by 8 pixels gives a side of 5 and loses two rows at the top and one at the
    // bottom. With 8 by 5 it loses one column on the left and two on the right.
    const int side = std::min(image.Width, image.Height);
    // If the number of rows to cut off is odd, one more is cut off at the top.
    const int left = (image.Width - side) / 2, top = image.Height - side - (image.Height - side) / 2;
    Image square(side, side, image.Format);
    for (int y = 0; y < side; ++y) std::copy_n(image.At(left, top + y), square.RowSize(), square.At(0, y));
    return square;
}

std::string ImageProcessing::EncodeByteArrayToBase64(std::string_view bytes) {
    // Each started group of three bytes becomes four characters, and EVP_EncodeBlock adds a zero
    // byte, which needs the extra place. Five bytes need 9 places; the call returns 8, and
    // resizing drops the zero.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    text.resize(static_cast<size_t>(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
        reinterpret_cast<const unsigned char*>(bytes.data()), static_cast<int>(bytes.size()))));
    return text;
}

bool ImageProcessing::Base64StringToTexture(std::string_view text, Image& image) {
    // Four characters give three bytes. EVP_DecodeBlock returns a negative number for malformed
    // text, and zero for empty text also counts as a failure.
    std::string bytes(text.size() / 4 * 3, '\0');
    const int size = EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()),
        reinterpret_cast<const unsigned char*>(text.data()), static_cast<int>(text.size()));
    // padding characters only add zeros at the end, which the image reader ignores
    return size > 0 && ReadImage(bytes, image);
}

bool ImageProcessing::ReadBuiltInImage(std::string_view path, Image& image) {
    const Ref<ZelObject> file = Assets::LoadNow(path, BYTES_KIND);
    const auto* bytes = dynamic_cast<const BytesAsset*>(file.Get());
    // "It has none" is reported if the picture can be read but isn't RGBA. In that case `image`
    // has been filled although the result is false.
    std::string problem = bytes ? "it has none" : "there is no such file";
    if (bytes && ReadImage(bytes->Bytes, image, &problem) && image.Format == PixelFormat::RGBA) return true;
    pictureLog.Error("No opacity can be read from ", path, ": ", problem);
    return false;
}

bool ImageProcessing::WriteBytesToDisk(std::string_view name, std::string_view bytes) {
    const std::string path = Paths::Settings + "/" + std::string(name);
    std::string problem;
    pictureLog.Info("Writing file to: ", path);
    if (WriteFile(path, bytes, &problem)) return true;
    pictureLog.Error("It can't be written: ", problem);
    return false;
}

std::string DiskFileLoader::LoadBytesFromDisk(std::string_view name) {
    std::string bytes;
    // The name is tried as it stands first, so it may include its ending.
    for (const char* ending : {"", ".png", ".jpg"})
        if (ReadFile(Paths::Content + "/raw/" + std::string(name) + ending, bytes)) return bytes;
    pictureLog.Warn("LoadBytesFromDisk.Exception filename: ", name, " exception: there is no such file");
    return {};
}

void LoadUITextureFromBytes(std::string_view bytes, TextureWidget& widget) {
    if (bytes.empty()) return pictureLog.Error("LoadUITextureFromBytes null byteArray passed in");
    pictureLog.Info("LoadUITextureFromBytes. Length: ", bytes.size());
    Image image;
    std::string problem;
    // If reading fails, the widget keeps the texture it had.
    if (ReadImage(bytes, image, &problem)) widget.SetTexture(New<PixelTexture>(image));
    else pictureLog.Error("The picture can't be read: ", problem);
}

}  // namespace qd
