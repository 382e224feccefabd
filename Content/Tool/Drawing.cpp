/*
 * Turns an SVG drawing into the bytes of a picture file. DrawPicture picks the drawing and the
 * theme from its sources, lets WithColors put in the theme's colours, and has librsvg draw the
 * result on a cairo surface. It then copies the pixels into an Image with plain RGBA and encodes
 * that. A failure gives an empty string and a text in `problem`, which has to be empty at the
 * start, because any text in it after the colours are filled in counts as a failure.
 */
#include "Content/Tool/ContentBuilder.h"
#include "Content/Tool/Pictures.h"
#include "Platform/Base/Json.h"
#include "Platform/Images/Image.h"
#include <librsvg/rsvg.h>

namespace qd {

// Replaces "{accent}" by the theme's colour, such as "#4CC4F2".
static std::string WithColors(std::string_view drawing, const Json& theme, std::string& problem) {
    std::string text;
    for (size_t at = 0;;) {
        // Every pair of braces is taken for the name of a colour, so a drawing with a CSS rule in
        // braces is refused.
        const size_t open = drawing.find('{', at), close = drawing.find('}', open);
        text += drawing.substr(at, open - at);
        if (open == std::string_view::npos || close == std::string_view::npos) return text;
        const std::string name(drawing.substr(open + 1, close - open - 1));
        const auto colors = theme.find("colors");
        // Seven characters are "#" and six digits, so digits for alpha are cut off: "#4CC4F2FF"
        // becomes "#4CC4F2".
        if (colors != theme.end() && colors->contains(name)) text += (*colors)[name].get<std::string>().substr(0, 7);
        else problem = "the theme has no colour '" + name + "'";
        at = close + 1;
    }
}

std::string DrawPicture(const ContentJob::Sources& sources, std::string& problem) {
    Json theme = Json::object();
    std::string drawing;
    for (const auto& [path, text] : sources) {
        if (path.ends_with(".svg")) drawing = text;
        else if (!text.empty() && !ParseJson(text, theme, &problem)) return {};
    }
    drawing = WithColors(drawing, theme, problem);
    if (!problem.empty()) return {};

    GError* error = nullptr;
    const std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> file(
        rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(drawing.data()), drawing.size(), &error),
        g_object_unref);
    const auto fail = [&] {
        // The message belongs to the error, so it is copied before the error is freed.
        problem = error ? error->message : "it can't be drawn";
        g_clear_error(&error);
        return std::string();
    };
    if (!file) return fail();
    double width = 0, height = 0;
    if (!rsvg_handle_get_intrinsic_size_in_pixels(file.get(), &width, &height) || width < 1 || height < 1
        || width > MAX_IMAGE_SIDE || height > MAX_IMAGE_SIDE)
        return problem = "it needs a width and a height in pixels", std::string();
    // Fractions are cut off: a width of 100.5 gives 100 pixels, while the drawing keeps its scale.
    Image image(static_cast<int>(width), static_cast<int>(height));
    const std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)> surface(
        cairo_image_surface_create(CAIRO_FORMAT_ARGB32, image.Width, image.Height), cairo_surface_destroy);
    const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> cairo(cairo_create(surface.get()), cairo_destroy);
    const RsvgRectangle area{0, 0, width, height};
    if (!rsvg_handle_render_document(file.get(), cairo.get(), &area, &error)) return fail();
    cairo_surface_flush(surface.get());

    // cairo stores a pixel as the number 0xAARRGGBB, with colours multiplied by alpha
    for (int y = 0; y < image.Height; ++y) {
        // The stride can be larger than the width times 4, so each row is found through it.
        const auto* row = reinterpret_cast<const uint32_t*>(
            cairo_image_surface_get_data(surface.get()) + y * cairo_image_surface_get_stride(surface.get()));
        for (int x = 0; x < image.Width; ++x) {
            const uint32_t alpha = row[x] >> 24;
            uint8_t* pixel = image.At(x, y);
            for (int i = 0; i < 3; ++i) {
                const uint32_t value = row[x] >> (16 - 8 * i) & 255;
                // Undoes the multiplication by alpha, with alpha / 2 for rounding: 64 at alpha 128
                // gives (16320 + 64) / 128 = 128. Alpha 0 would divide by zero.
                pixel[i] = static_cast<uint8_t>(alpha ? std::min((value * 255 + alpha / 2) / alpha, 255u) : 0);
            }
            pixel[3] = static_cast<uint8_t>(alpha);
        }
    }
    // A large picture without transparent pixels becomes a JPEG file, though its name ends with ".png". Programs
    // recognise the format by the first bytes.
    constexpr size_t LARGE = 1 << 22;  // bytes
    // At 4 bytes a pixel, the limit is reached by 1024 x 1024 pixels.
    bool isPhoto = image.Pixels.size() >= LARGE;
    for (size_t i = 3; isPhoto && i < image.Pixels.size(); i += 4) isPhoto = image.Pixels[i] == 255;
    return isPhoto ? WriteJpeg(image) : WritePng(image);
}

}  // namespace qd
