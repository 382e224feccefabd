#pragma once
#include <string>

namespace qd {

// What the game is told about the device. The game's graphics settings depend on `Model`.
struct DeviceProfile {
    std::string_view Model;
    float Dpi;
    int Width, Height;  // the window's initial size
};
inline constexpr DeviceProfile DESKTOP_WINDOW{"desktop window", 160, 1280, 800};
inline constexpr DeviceProfile PLAIN_TABLET{"plain tablet", 160, 1280, 800};  // used if there is no display
// for tests: everything is drawn at twice the size
inline constexpr DeviceProfile SHARP_TABLET{"sharp tablet", 320, 2560, 1600};

// How the player holds the device. FACE_UP and FACE_DOWN mean that it lies flat.
enum class DeviceOrientation {
    UNKNOWN,
    PORTRAIT,
    PORTRAIT_UPSIDE_DOWN,
    LANDSCAPE_LEFT,
    LANDSCAPE_RIGHT,
    FACE_UP,
    FACE_DOWN
};

enum class NetworkReachability { NOT_REACHABLE, CARRIER_DATA, LOCAL_NETWORK };

// The device on which the client runs. Values that can't change are determined only once. Any thread can call these
// functions.
class Device {
public:
    static const DeviceProfile& Profile();
    // Must be called before the first window opens. `profile` isn't copied, so it must exist until the program ends.
    static void SetProfile(const DeviceProfile& profile);

    static const std::string& OperatingSystem();
    static const std::string& Processor();
    static int ProcessorCount();
    static int MemoryMegabytes();
    // The English name of the player's language, such as "German", or "Unknown" if the client has no texts in it.
    static std::string Language();

    // On a desktop this never changes.
    inline static DeviceOrientation Orientation = DeviceOrientation::LANDSCAPE_LEFT;

    // from 0 to 1; 1 without a battery or while it is plugged in, since the game then needn't save power
    static float BatteryLevel();
    static NetworkReachability Network();
    static bool IsWifiUp();
};

}  // namespace qd
