/*
 * Keeps the server's clock and converts between three forms of time: ticks since the year 1,
 * seconds or milliseconds since 1970, and text. `setServerTime` starts the clock, and
 * `advanceServerTime` has to be called again and again to move it on. While no server time above 0
 * is set, the functions for the current time fall back on the device's clock. Conversions between
 * ticks and seconds since 1970 go through `localEpoch` both ways, so its zone offset cancels out.
 */
#include "core/DorvoTimeUtils.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>

#include "config/DorvoEngConfig.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/time/Clock.h"
#include "script/DorvoCallLuaTool.h"
#include "script/LuaScriptMgr.h"

namespace dorvo {
namespace {

constexpr std::int64_t ticksPerDay = 86400 * Clock::ticksPerSecond;
constexpr std::int64_t lastSecond = 253'402'300'799;  // of the year 9999, since 1970

/// Seconds since 1970 that the calendar knows, from the year 1 to the year 9999.
double inCalendar(double seconds) {
    // NaN fails both comparisons and so ends in the error too.
    if (seconds >= -Clock::ticksIn1970 / Clock::ticksPerSecond && seconds <= lastSecond) return seconds;
    throw ArgumentError(text::of(seconds) + " seconds after 1970 is no date");
}

/// The start of 1970 in UTC as this device's clocks showed it, with the time zone as it was then.
std::int64_t localEpoch() { return Clock::ticksIn1970 + Clock::zoneOffset(0) * Clock::ticksPerSecond; }

// The server's time is cut to whole seconds, so its fraction is shown as 0000. The device's clock
// keeps its fraction.
std::int64_t nowByServer() {
    std::int64_t server = DorvoTimeUtils::serverTime();
    return server > 0 ? localEpoch() + server / 1000 * Clock::ticksPerSecond : Clock::localTicks();
}

double serverTimeMoment = 0;  // the real time at which the server's clock showed what it shows

// Before the scripts have started the value is not passed on to them; they hear the next one.
void tellScripts(std::int64_t milliseconds) {
    if (LuaScriptMgr::Instance && DorvoEngConfig::scriptsStarted)
        DorvoCallLuaTool::callLua("DorvoLuaHooks.setServerTime", milliseconds);
}

}  // namespace

// Atomic, so other threads can read it. `serverTimeMoment` isn't, so setting and advancing belong
// on one thread.
std::atomic<std::int64_t> DorvoTimeUtils::serverTime_ = 0;

void DorvoTimeUtils::setServerTime(std::int64_t milliseconds) {
    milliseconds = std::min(milliseconds, lastSecond * 1000);  // seconds are added to it, and ticks made of it
    serverTime_ = milliseconds;
    // `advanceServerTime` counts from this moment, so it has to change together with the time.
    serverTimeMoment = Clock::realTime();
    tellScripts(milliseconds);
}

// Moves the clock by whole seconds only. If 2.7 seconds have passed, the time grows by 2000 and
// the moment by 2, and the other 0.7 count in a later call. So calls at uneven intervals don't let
// the clock drift.
void DorvoTimeUtils::advanceServerTime() {
    constexpr double rounding = 1e-3;  // timers compare in single precision, and may come that much early
    auto seconds = static_cast<std::int64_t>(Clock::realTime() - serverTimeMoment + rounding);
    if (serverTime_ <= 0 || seconds == 0) return;
    serverTimeMoment += static_cast<double>(seconds);
    tellScripts(serverTime_ += seconds * 1000);
}

std::int64_t DorvoTimeUtils::getNowMillisecond() { return serverTime_ > 0 ? serverTime() : getNowMillisecond2(); }
// A millisecond has 10000 ticks. The count begins with the year 1, in local time.
std::int64_t DorvoTimeUtils::getNowMillisecond2() { return Clock::localTicks() / 10000; }
float DorvoTimeUtils::getRealTime() { return static_cast<float>(Clock::realTime()); }
float DorvoTimeUtils::getTime() { return static_cast<float>(Clock::time()); }
std::int32_t DorvoTimeUtils::frameCount() { return static_cast<std::int32_t>(Clock::frame()); }
std::int32_t DorvoTimeUtils::getMin() { return static_cast<std::int32_t>(std::floor(getTime() / 60)); }
// Counts the full steps of 30 ms in the last frame beyond the first: 100 ms hold 3 and give 2,
// while 40 ms give 0.
std::int32_t DorvoTimeUtils::getDeltaTimeFrame() {
    return std::max(0, static_cast<std::int32_t>(std::floor(static_cast<float>(Clock::delta()) * 1000 / 30)) - 1);
}

DorvoTimeUtils::Date DorvoTimeUtils::dateOf(std::int64_t ticks) {
    using namespace std::chrono;
    std::int64_t days = ticks / ticksPerDay, rest = ticks % ticksPerDay;
    // Division rounds toward zero, so ticks before the year 1 need a correction: -1 becomes day -1
    // with the last tick of that day.
    if (rest < 0) --days, rest += ticksPerDay;
    // `sys_days` counts from 1970, the ticks from the year 1, hence the shift.
    year_month_day date{sys_days{std::chrono::days(days - Clock::ticksIn1970 / ticksPerDay)}};
    std::int32_t second = static_cast<std::int32_t>(rest / Clock::ticksPerSecond);
    return {static_cast<int>(date.year()),
            static_cast<std::int32_t>(static_cast<unsigned>(date.month())),
            static_cast<std::int32_t>(static_cast<unsigned>(date.day())),
            second / 3600,
            second / 60 % 60,
            second % 60,
            static_cast<std::int32_t>(rest % Clock::ticksPerSecond / 1000)};
}

// Reads a date with `/` or `-`, the same sign in both places, and optionally a time. One-digit
// fields are accepted. The result is in ticks without any zone shift.
std::int64_t DorvoTimeUtils::parse(const std::string& text) {
    using namespace std::chrono;
    int y = 0, m = 0, d = 0, hour = 0, minute = 0, second = 0, end = 0;
    char a = 0, b = 0;
    bool read =
        std::sscanf(text.c_str(), "%4d%c%2d%c%2d%n", &y, &a, &m, &b, &d, &end) == 5 && a == b && (a == '/' || a == '-');
    // `end` is set only when the whole date was read. Whatever follows must be a complete time and
    // nothing more.
    if (read && text[end]) {
        int more = 0;
        read =
            std::sscanf(text.c_str() + end, " %2d:%2d:%2d%n", &hour, &minute, &second, &more) == 3 && !text[end + more];
    }
    // `ok` catches days that the month doesn't have, such as February 30.
    year_month_day date{year(y), month(static_cast<unsigned>(m)), day(static_cast<unsigned>(d))};
    if (!read || !date.ok() || hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59)
        throw ArgumentError("'" + text + "' is no date");
    // The long factor makes the sum 64 bits wide. January 2, 1970 at 00:00:01 gives 86401.
    std::int64_t since1970 = sys_days(date).time_since_epoch().count() * 86400LL + hour * 3600 + minute * 60 + second;
    return Clock::ticksIn1970 + since1970 * Clock::ticksPerSecond;
}

// Writes the digits over the field names in place, so the text keeps its length. Matching is by
// case: `MM` is the month, `mm` the minute. All else in the pattern stays as it is.
std::string DorvoTimeUtils::getFormat(std::int64_t ticks, const std::string& pattern) {
    Date date = dateOf(ticks);
    struct {
        std::string_view field;
        std::int32_t value;
    } fields[] = {{"yyyy", date.year}, {"MM", date.month},  {"dd", date.day},       {"HH", date.hour},
                  {"mm", date.minute}, {"ss", date.second}, {"ffff", date.fraction}};
    std::string text = pattern;
    for (std::size_t i = 0; i < text.size();) {
        std::size_t next = i + 1;
        for (auto [field, value] : fields) {
            if (text.compare(i, field.size(), field) != 0) continue;
            next = i + field.size();
            // Fills from the right and pads with zeros: 250 in `ffff` becomes 0250. `value` is a
            // copy, so a field that appears twice is written correctly both times.
            for (std::size_t digit = next; digit > i; value /= 10)
                text[--digit] = static_cast<char>('0' + std::abs(value % 10));
            break;
        }
        // Goes on behind the field, so written digits aren't looked at again.
        i = next;
    }
    return text;
}

// The separator stands only within the date. It becomes part of the pattern, so it mustn't contain
// a field name.
std::string DorvoTimeUtils::getNowFormat(const std::string& separator) {
    return getFormat(nowByServer(), "yyyy" + separator + "MM" + separator + "dd HH:mm:ss:ffff");
}
std::string DorvoTimeUtils::getNowFormat2(const std::string& s) {
    return getFormat(nowByServer(), "yyyy" + s + "MM" + s + "dd" + s + "HH" + s + "mm" + s + "ss" + s + "ffff");
}
// Takes seconds, despite its name, and returns ticks. Rounds to milliseconds: 1.2346 becomes 1235
// ms, which is 12350000 ticks after the epoch.
std::int64_t DorvoTimeUtils::getDateTimeFromMillisecond(double seconds) {
    return localEpoch() + std::llround(inCalendar(seconds) * 1000) * 10000;
}
std::string DorvoTimeUtils::getUnixTimeFormat(double seconds) {
    // 0 asks for the server's time. If that isn't set either, the result is the moment when 1970
    // began.
    if (seconds == 0) seconds = static_cast<double>(serverTime_ / 1000);
    return getFormat(getDateTimeFromMillisecond(seconds), "yyyy/MM/dd HH:mm:ss");
}
// The first 10 characters are the date, `yyyy/MM/dd`.
std::string DorvoTimeUtils::getNowYearFormat(double seconds) { return getUnixTimeFormat(seconds).substr(0, 10); }
// The way back from `getDateTimeFromMillisecond`. The division is done in floating point, so parts
// of a second survive.
double DorvoTimeUtils::ConvertDateTimeInt(std::int64_t date) {
    if (date < 0) throw ArgumentError(text::of(date) + " ticks is no date");
    return static_cast<double>(date - localEpoch()) / Clock::ticksPerSecond;
}

// Pads one-digit fields, so `8:5:9` becomes `08:05:09`. A text of 8 or more characters is returned
// unchecked, and `parse` judges it later. Fields after the third are dropped.
std::string DorvoTimeUtils::checkTimeHms(const std::string& text) {
    if (text.size() > 7) return text;
    std::vector<std::string> parts(1);
    for (char c : text) {
        if (c == ':')
            parts.emplace_back();
        else
            parts.back() += c;
    }
    if (parts.size() < 3) throw ArgumentError("'" + text + "' is no time of day");
    for (std::string& part : parts)
        if (part.size() == 1) part = "0" + part;
    return parts[0] + ":" + parts[1] + ":" + parts[2];
}

// Takes the day from the server's clock, which therefore has to be set first, and the time of day
// from the text.
double DorvoTimeUtils::getTimeByHms(const std::string& text) {
    std::string today = getUnixTimeFormat(static_cast<double>(serverTime_ / 1000)).substr(0, 10);
    return ConvertDateTimeInt(parse(today + " " + checkTimeHms(text)));
}

// Only the time is padded here, since `parse` takes one-digit months and days as they are.
double DorvoTimeUtils::getTimeByYmdHms(const std::string& text) {
    std::size_t blank = text.find(' ');
    if (blank == text.npos) throw ArgumentError("'" + text + "' is no date and time");
    return ConvertDateTimeInt(parse(text.substr(0, blank) + " " + checkTimeHms(text.substr(blank + 1))));
}

// Going through `parse` rejects impossible dates: 2024, 1, 5 gives `2024/01/05 00:00:00`, but
// month 13 throws.
std::string DorvoTimeUtils::getTimeFormat(std::int32_t year, std::int32_t month, std::int32_t day) {
    std::int64_t date =
        parse(std::to_string(year) + "-" + std::to_string(month) + "-" + std::to_string(day) + " 00:00:00");
    return getFormat(date, "yyyy/MM/dd HH:mm:ss");
}

std::string DorvoTimeUtils::addNum(std::int32_t number) { return (number <= 9 ? "0" : "") + std::to_string(number); }
// 3725 gives `01:02:05`. Hours run on past a day: 90000 gives `25:00:00`.
std::string DorvoTimeUtils::timerToString(std::int32_t n) {
    std::int32_t rest = n % 3600;
    bool hours = n >= 3600 || n <= -3600;
    return (hours ? addNum(n / 3600) : "00") + ":" + addNum(rest / 60) + ":" + addNum(rest % 60);
}
// Splits off days as well: 93784 gives `01:02:03:04`.
std::string DorvoTimeUtils::timerToString2(std::int32_t n) {
    std::int32_t rest = n % 86400;
    return addNum(n / 86400) + ":" + addNum(rest / 3600) + ":" + addNum(rest % 3600 / 60) + ":" +
           addNum(rest % 3600 % 60);
}

// Compares whole days since the year 1, so both values must be ticks of the same time zone.
bool DorvoTimeUtils::checkSameDay(std::int64_t a, std::int64_t b) { return a / ticksPerDay == b / ticksPerDay; }
// Uses the device's UTC clock, whatever the server's time is.
std::string DorvoTimeUtils::xDateSeconds() {
    return std::to_string((Clock::utcTicks() - Clock::ticksIn1970) / Clock::ticksPerSecond);
}

void DorvoTimeUtils::describe(ClassOf<DorvoTimeUtils>& it) {
    it.extends<Object>();
    it.constructor();
    // An assignment by a script runs `setServerTime`, so it is capped, restarts the counting and
    // is reported back to the scripts.
    it.staticProperty("serverTime", &serverTime, &setServerTime);
    it.function("getNowMillisecond", &getNowMillisecond);
    it.function("getNowMillisecond2", &getNowMillisecond2);
    it.function("getNowMillisecond3", &getNowMillisecond3);
    it.function("getNowSecond4", &getNowSecond4);
    it.function("getRealTime", &getRealTime);
    it.function("getTime", &getTime);
    it.function("frameCount", &frameCount);
    it.function("getMin", &getMin);
    it.function("getDeltaTimeFrame", &getDeltaTimeFrame);
    it.function("getNowFormat", &getNowFormat);
    it.function("getNowFormat2", &getNowFormat2);
    it.function("getDateTimeFromMillisecond", &getDateTimeFromMillisecond);
    it.function("getFormat", &getFormat);
    it.function("getUnixTimeFormat", &getUnixTimeFormat);
    it.function("getNowYearFormat", &getNowYearFormat);
    it.function("ConvertDateTimeInt", &ConvertDateTimeInt);
    it.function("getTimeByHms", &getTimeByHms);
    it.function("getTimeByYmdHms", &getTimeByYmdHms);
    it.function("getTimeFormat", &getTimeFormat);
    it.function("timerToString", &timerToString);
    it.function("timerToString2", &timerToString2);
    it.function("checkSameDay", &checkSameDay);
    it.function("xDateSeconds", &xDateSeconds);
}
DORVO_CLASS(DorvoTimeUtils);

}  // namespace dorvo
