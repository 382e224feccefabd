#include "Platform/Images/Image.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

FUZZ(ReadImage) {
    Image image;
    const std::string_view file(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    const bool isRead = ReadImage(file, image);
    EXPECT_EQ(isRead, !image.Pixels.empty());
}

}  // namespace qd
