#pragma once

#include <functional>
#include <string>

namespace engine {

enum class BatteryStatus { Unknown, Charging, Discharging, NotCharging, Full };
enum class DeviceKind { Unknown, Handheld, Console, Desktop };

// What the game may know of the device that it runs on, and the little that it may ask of it.
class Device {
public:
    static float battery(); // 0 to 1, or -1 when there is none
    static BatteryStatus batteryStatus();
    static std::string model();
    static std::string name();
    static DeviceKind kind();
    static std::string operatingSystem();
    static int memory(); // in megabytes
    // The same as long as the game's files stay on this device, and no other device's: it signs the player in.
    static std::string uniqueId();
    // In English, such as "German", "ChineseTraditional" or "SerboCroatian". It is "English" until the program sets
    // it, so that tests and tools run alike on every machine.
    static std::string language();
    static void setLanguage(std::string name);
    static std::string systemLanguage(); // the user's; "Unknown" when the system doesn't tell
    // How far the device's time zone is ahead of UTC today: -1.5 for UTC-1:30.
    static double hoursAheadOfUtc();

    // What whoever shows the frames goes by: how many refreshes of the screen a frame takes, 0 for as fast as it can,
    // and then how many frames a second at most, -1 for as many as the display shows.
    static int verticalSync();
    static void setVerticalSync(int refreshes);
    static int targetFrameRate();
    static void setTargetFrameRate(int frames);

    // Hands a web or mail address to the system's own program for it; false for any other address.
    static bool open(const std::string &address);
    // Who gets the addresses instead, in a game without a screen.
    static void setOpener(std::function<void(const std::string &address)> opener);
};

} // namespace engine
