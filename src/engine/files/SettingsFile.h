#pragma once
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

/// Whole numbers and texts by name, in a file of the settings folder. Names and texts may hold any bytes. Main thread
/// only.
///
/// Nothing here throws. What can't be written stays in memory, is logged once and is tried again: after the next call
/// that sets or removes something, every few seconds, at pause and at quit. A file that is no such object is put aside
/// as "NAME.damaged", and the one before it, "NAME.before", takes its place.
///
/// A file that can't be read just now stays as it is, and this run writes "NAME.2" instead, or the next number that is
/// free. The first run that can read them all has one file again. Where they differ, the lower number holds: a run that
/// saw no settings has written its defaults. `settle` may say otherwise.
class SettingsFile {
public:
    /// Reads the file. `prepare` runs before each write, and keeps it from happening by throwing.
    explicit SettingsFile(const std::string& name, std::function<void()> prepare = {});
    ~SettingsFile();
    SettingsFile(const SettingsFile&) = delete;

    /// None when there is none.
    Value get(const std::string& key) const;
    // The changes of a frame are written together at its end.
    void set(const std::string& key, Value value);
    void remove(const std::string& key);
    void removeAll();
    /// Writes at once what is unsaved. False when it still is.
    bool save();

    /// For the end of a frame.
    static void saveDue();
    /// For pause and quit.
    static void saveAll();

    /// What holds of two values, where the run that wrote the later one couldn't read the earlier.
    static inline Value (*settle)(const Value& earlier, const Value& later) = nullptr;

    /// Where a file may lie: the path itself, and those that take its turn while the ones before can't be read.
    static std::vector<std::string> places(const std::string& path);

private:
    using Entries = std::map<std::string, Value>;

    void load(const std::string& path);
    void write();

    std::string path_;  // empty in a program that has named no settings folder: nothing outlives the run
    std::vector<std::string> takenOver_;  // other places whose entries are here, but not yet at the path
    const std::function<void()> prepare_;
    Entries entries_;
    bool unsaved_ = false;
    bool removed_ = false;  // something was, since the last write
    bool damaged_ = false;  // what lies at the path is, and must not be overwritten
    bool failing_ = false;  // the log has been told
    double due_ = 0;        // the real time from which on the end of a frame writes
};

}  // namespace dorvo
