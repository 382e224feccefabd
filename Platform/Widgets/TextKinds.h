// Enumerations for showing texts. They are in a file of their own, so that headers which need only them stay small.
#pragma once

namespace qd {

enum class TextAlignment { LEFT, CENTER, RIGHT };
enum class TextEffect { NONE, SHADOW, OUTLINE };

// Whether a text's mark-up has an effect or is shown as it is. Mark-up is: [RRGGBB]…[-], [b]…[/b], <b>, <u>, <font
// color = '#RRGGBB'>…</font>, [url=name]…[/url], and the codes of `DISPLAY_CODES`. Anything else in brackets is normal
// text.
enum class MarkUp { READ, SHOW };

}  // namespace qd
