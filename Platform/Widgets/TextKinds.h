// Settings for showing a text, in a small header for other headers that need only these names.
#pragma once

namespace qd {

enum class TextAlignment { LEFT, CENTER, RIGHT };
enum class TextEffect { NONE, SHADOW, OUTLINE };

// Whether these codes in a text are read as mark-up: [RRGGBB]…[-], [b]…[/b], <b>, <u>, <font color =
// '#RRGGBB'>…</font>, [url=name]…[/url], and the codes of `DISPLAY_CODES`. Anything else in brackets is plain text.
enum class MarkUp { READ, SHOW };

}  // namespace qd
