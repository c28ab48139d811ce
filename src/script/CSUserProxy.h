#pragma once
#include "core/DisposeData.h"
#include "script/DorvoCallLuaTool.h"

namespace dorvo {

/// A handle to one table of the scripts, by its proxy id: reads and writes its fields and calls its functions. An id of
/// 0 or below means that it is empty: then texts are "", fractions 0 and whole numbers -100, and nothing is called but
/// for flags and vectors.
class CSUserProxy : public DisposeData {
public:
    static void describe(ClassOf<CSUserProxy>& it);

    std::int32_t getUser() const { return user_; }
    bool checkUser() const { return user_ > 0; }
    /// Releases the table that it holds, unless it is the same.
    void setUser(std::int32_t id);
    void disposeUser();

    bool getBool(const std::string& key) const;
    Vector3 getVector3(const std::string& key) const;
    std::string getstr(const std::string& key) const;
    std::int32_t getInt(const std::string& key) const;
    float getFloat(const std::string& key) const;
    void setstr(const std::string& key, const std::string& value) { set(key, value); }
    void setfloat(const std::string& key, float value) { set(key, value); }
    void setint(const std::string& key, std::int32_t value) { set(key, value); }
    void setbool(const std::string& key, bool value) { set(key, value); }

    template <class... A>
    void callFun(const std::string& name, const A&... values) {
        if (checkUser()) DorvoCallLuaTool::callLua("LuaDataProxy.callTableFun", user_, name, values...);
    }
    template <class... A>
    std::string callFunReStr(const std::string& name, const A&... values) {
        return checkUser() ? DorvoCallLuaTool::callLuaReStr(answering, user_, name, values...).value_or("") : "";
    }
    template <class... A>
    std::int32_t callFunReInt(const std::string& name, const A&... values) {
        return checkUser() ? DorvoCallLuaTool::callLuaReInt(answering, user_, name, values...) : -100;
    }
    std::int64_t callFunReLong(const std::string& name) {
        return checkUser() ? DorvoCallLuaTool::callLuaReLong(answering, user_, name) : -100;
    }
    template <class... A>
    float callFunReFloat(const std::string& name, const A&... values) {
        return checkUser() ? DorvoCallLuaTool::callLuaReFloat(answering, user_, name, values...) : 0;
    }
    bool callFunReBool(const std::string& name) { return DorvoCallLuaTool::callLuaReBool(answering, user_, name); }

private:
    static constexpr const char* answering = "LuaDataProxy.callTableFunRet";
    template <class T>
    void set(const std::string& key, const T& value) {
        if (checkUser()) DorvoCallLuaTool::callLua("LuaDataProxy.setTableAttri", user_, key, value);
    }

    std::int32_t user_ = 0;
};

}  // namespace dorvo
