/*
 * Wraps whatever SDK proxy is installed so that a test can read back the commands the game sent.
 * Every call is handed on to the wrapped proxy, and Send alone also stores its text. The search
 * later parses those stored texts as JSON and joins one field of the matching ones.
 */
#pragma once
#include <vector>

#include "engine/data/Json.h"
#include "engine/object/Collections.h"
#include "sdk/SDKProxyManager.h"

namespace dorvo::testing {

/// Stands between the game and the native side, which goes on answering, and keeps the commands.
class OverheardSDK : public Tolvane::ISDKProxy {
public:
    // The old proxy moves into the new object before the slot is filled again, so one must be
    // installed already: each forwarded call dereferences it. The slot owns the result.
    static const OverheardSDK& install() {
        std::unique_ptr<ISDKProxy>& proxy = Tolvane::SDKProxyManager::m_SDKProxy;
        proxy = std::make_unique<OverheardSDK>(std::move(proxy));
        return static_cast<OverheardSDK&>(*proxy);
    }
    explicit OverheardSDK(std::unique_ptr<ISDKProxy> real) : real_(std::move(real)) {}

    /// One field of each command of a name, with spaces between.
    std::string all(const std::string& name, const char* field) const {
        // Every match adds a space in front, so the first character is dropped at the end; with no
        // match, erasing from an empty string leaves it empty.
        std::string found;
        for (const std::string& text : commands_) {
            const Ref<Dictionary> command = json::parse(text).as<Dictionary>();
            if (command->get("eventName").text() == name)
                found += " " + command->get("eventData").as<Dictionary>()->get(field).toText();
        }
        return found.erase(0, 1);
    }

    bool InitializeHandler() override { return real_->InitializeHandler(); }
    void FinalizeHandler() override { real_->FinalizeHandler(); }
    std::string Get(const std::string& key) override { return real_->Get(key); }
    std::string Get(const std::string& key, const std::string& argument) override { return real_->Get(key, argument); }
    void Set(const std::string& key, const std::string& value) override { real_->Set(key, value); }
    void Send(const std::string& command) override {
        // Stored before it is handed on, so commands sent from within the real call come later in
        // the list.
        commands_.push_back(command);
        real_->Send(command);
    }

private:
    std::unique_ptr<ISDKProxy> real_;
    std::vector<std::string> commands_;
};

}  // namespace dorvo::testing
