// How a text may be shown. A small header, for others that only need these names.
#pragma once

namespace qd {

enum class TextAlignment { LEFT, CENTER, RIGHT };
enum class TextEffect { NONE, SHADOW, OUTLINE };

// What a text may hold besides characters: [RRGGBB]…[-], [b]…[/b], <b>, <u>, <font color = '#RRGGBB'>…</font>,
// [url=name]…[/url], and the codes of `DISPLAY_CODES`. All else in brackets is text.
enum class MarkUp { READ, SHOW };

}  // namespace qd
