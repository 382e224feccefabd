#pragma once

namespace qd {

class RenderTexture;

// Copies what has been drawn to the screen so far. The texture gets the screen's size.
void CopyScreen(RenderTexture& texture);

}  // namespace qd
