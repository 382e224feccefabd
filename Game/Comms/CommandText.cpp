#include "Game/Comms/CommandText.h"

namespace qd {

void AppendCleaned(std::string& text, std::string_view value, char separator, Place place) {
    for (const char letter : value) {
        const bool isControl = static_cast<unsigned char>(letter) < ' ' || letter == '\x7f';
        if (isControl && place == Place::LAST) text += ' ';  // a line break that a player has typed becomes a space
        else if (!isControl && (letter != separator || place == Place::LAST)) text += letter;
    }
}

}  // namespace qd
