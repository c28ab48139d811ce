#pragma once
#include "app/DorvoModelLocator.h"

namespace dorvo {

class ReceiveSocketDataMediator;

/// The game's messages: the keep-alive codes, its parsers, and who receives what they read.
class GameModelLocator : public DorvoModelLocator {
public:
    static void describe(ClassOf<GameModelLocator>& it);
    void releaseHeld() override;
    static const Ref<GameModelLocator>& Instance();

    std::vector<Ref<Object>> getServerCode() override;
    std::vector<Ref<Object>> getParserServerCode() override;
    Ref<DorvoCommand> getReceiveSocketDataCommand() override;

private:
    static Ref<GameModelLocator> instance_;
    std::vector<Ref<Object>> serverCode_, parserServerCode_;
    Ref<ReceiveSocketDataMediator> mediator_;
};

}  // namespace dorvo
