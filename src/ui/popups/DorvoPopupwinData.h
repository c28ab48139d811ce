#pragma once
#include <string>
#include <vector>

#include "engine/object/Callback.h"
#include "engine/object/Value.h"
#include "resources/ResTempData.h"

namespace dorvo {

/// The request to open a pop-up window: which template, which class, and how its opener is told.
class DorvoPopupwinData : public Object {
public:
    /// What a button does with its argument. True closes the window.
    using ConfirmWinCallback = Callback<bool(const Value&)>;
    static void describe(ClassOf<DorvoPopupwinData>& it);

    const std::string& popSign() const { return popSign_; }
    void setPopSign(const std::string& sign);
    /// Under this key it is open: two windows of one template have different ones.
    std::string popSignTot() const;
    virtual std::int32_t sortOrder() const { return sortOrder_; }
    virtual void setSortOrder(std::int32_t order) { sortOrder_ = order; }
    // A name that is listed already isn't added.
    void addAtlas(const std::string& atlas);
    void addXML(const std::string& name);
    std::int32_t getLoadTotal() const { return static_cast<std::int32_t>(popAtlas.size() + popXML.size()); }

    std::string bindScene;     // the last part of the template's path
    std::string popCls;        // the window's class, and the owner of its resources and scripts
    std::int32_t popTot = -1;  // makes the key unique, from 0 on
    std::int32_t popId = 0;    // given by the manager
    bool isConfirm = false;
    bool isTop = false;                 // above all other windows
    std::vector<std::string> popAtlas;  // loaded before the template, in this order
    std::int32_t loadingPopAtlas = 0;
    std::vector<std::string> popXML;
    bool checkURLBool = true;
    bool forceUserResouces = false;
    ResTempData::DataCallback dataCallback;  // told when the window is there
    std::int32_t dataProxyId = 0;            // above 0: the scripts are told instead
    Value data, data2;                       // for the window
    std::int32_t startTime = 0;              // the frame in which it opened
    std::string showNPC;
    bool fromLua = false;

private:
    std::string popSign_;
    std::int32_t sortOrder_ = 0;
};

}  // namespace dorvo
