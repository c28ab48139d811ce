/*
 * Sends the error fields that the caller has just set, then resets them; while switched off, it
 * leaves them untouched.
 */
#include "sdk/collectors/ExceptionCollection.h"

#include "sdk/ProxyEvent2.h"

namespace dorvo::Tolvane {

void ExceptionCollection::Report() {
    if (!bSwitch) return;
    Send(ProxyEvent2::SDK_COLLECT_EXCEPTION,
         {{"errorCode", std::to_string(ErrorCode)}, {"errorInfo", ErrorInfo}, {"errorUrl", ErrorUrl}});
    ErrorCode = 0;
    ErrorInfo = ErrorUrl = "";
}

}  // namespace dorvo::Tolvane
