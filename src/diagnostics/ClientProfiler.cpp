#include "diagnostics/ClientProfiler.h"

namespace dorvo {

void ClientProfiler::BeginSample(std::int32_t id, const std::string& name) {
    _showNames[id] = name;
    BeginSample();
}

void ClientProfiler::describe(ClassOf<ClientProfiler>& it) {
    it.function("BeginSample", +[](std::int32_t) { BeginSample(); });
    it.function("BeginSample", +[](std::string) { BeginSample(); });
    it.function("BeginSample", +[](std::int32_t id, Value name) { BeginSample(id, name.toText()); });
    it.function("EndSample", &ClientProfiler::EndSample);
}
DORVO_CLASS(ClientProfiler);

}  // namespace dorvo
