#pragma once
#include <atomic>
#include <cstdint>
#include <string>

#include "engine/object/Object.h"

namespace dorvo {

/// The clocks of the framework and its scripts: the server's, which the game server sets and a timer advances every
/// second, and the engine's. Dates are local, as a count of 100 ns ticks since the start of year 1.
class DorvoTimeUtils : public Object {
public:
    struct Date {
        std::int32_t year, month, day, hour, minute, second, fraction;  // the fraction in ten-thousandths of a second
    };
    static void describe(ClassOf<DorvoTimeUtils>& it);

    /// Milliseconds since 1970 as told by the server; 0 until it has. Each change reaches the scripts.
    static std::int64_t serverTime() { return serverTime_; }
    static void setServerTime(std::int64_t milliseconds);
    /// Adds the whole seconds that have really passed, also those that the app has spent in the background.
    static void advanceServerTime();

    /// The server's clock when there is one, else the device's.
    static std::int64_t getNowMillisecond();
    static std::int64_t getNowMillisecond2();
    static double getNowMillisecond3() { return static_cast<double>(getNowMillisecond2()); }
    static double getNowSecond4() { return static_cast<double>(getNowMillisecond2() / 1000); }
    static float getRealTime();
    static float getTime();
    static std::int32_t frameCount();
    static std::int32_t getMin();
    /// How many frames of 30 ms the last frame took too long.
    static std::int32_t getDeltaTimeFrame();

    static std::string getNowFormat(const std::string& separator);
    static std::string getNowFormat2(const std::string& separator);
    static std::int64_t getDateTimeFromMillisecond(double seconds);
    static std::string getFormat(std::int64_t date, const std::string& pattern);
    static std::string getUnixTimeFormat(double seconds);
    static std::string getNowYearFormat(double seconds);
    static double ConvertDateTimeInt(std::int64_t date);
    /// "9:5:3" as "09:05:03".
    static std::string checkTimeHms(const std::string& text);
    static double getTimeByHms(const std::string& text);
    static double getTimeByYmdHms(const std::string& text);
    static std::string getTimeFormat(std::int32_t year, std::int32_t month, std::int32_t day);
    static std::string timerToString(std::int32_t seconds);
    static std::string timerToString2(std::int32_t seconds);
    static std::string addNum(std::int32_t number);
    static bool checkSameDay(std::int64_t a, std::int64_t b);
    /// Seconds since 1970 in UTC, for reports.
    static std::string xDateSeconds();

    static Date dateOf(std::int64_t ticks);
    /// Reads "yyyy/MM/dd HH:mm:ss", also with "-" and without the time. Fails for anything else.
    static std::int64_t parse(const std::string& text);

private:
    static std::atomic<std::int64_t> serverTime_;  // log lines of workers show it
};

}  // namespace dorvo
