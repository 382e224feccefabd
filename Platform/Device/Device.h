#pragma once
#include <string>

namespace qd {

// The device as the game sees it. The quality settings for graphics have an entry for each model.
struct DeviceProfile {
    std::string_view Model;
    float Dpi;
    int Width, Height;  // the size of a new player's window
};
inline constexpr DeviceProfile DESKTOP_WINDOW{"desktop window", 160, 1280, 800};
inline constexpr DeviceProfile PLAIN_TABLET{"plain tablet", 160, 1280, 800};  // used without a display
// for tests: everything is drawn at twice the size
inline constexpr DeviceProfile SHARP_TABLET{"sharp tablet", 320, 2560, 1600};

// How the device is held. In the last two cases it lies flat.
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

// The machine on which the client runs. Values that don't change are read once, at the first call. Any thread can call
// this.
class Device {
public:
    static const DeviceProfile& Profile();
    // Call this before the first window opens. The profile isn't copied, so it must exist until the program ends.
    static void SetProfile(const DeviceProfile& profile);

    static const std::string& OperatingSystem();
    static const std::string& Processor();
    static int ProcessorCount();
    static int MemoryMegabytes();
    // The player's language by its English name, such as "German"; "Unknown" for one that the client doesn't speak.
    static std::string Language();

    // How the device is held; a desktop has no sensor for it and keeps the first value.
    inline static DeviceOrientation Orientation = DeviceOrientation::LANDSCAPE_LEFT;

    static float BatteryLevel();  // from 0 to 1; 1 without a battery, or while it is plugged in
    static NetworkReachability Network();
    static bool IsWifiUp();
};

}  // namespace qd
