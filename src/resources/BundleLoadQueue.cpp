/*
 * Keeps five first-in, first-out lines of loaders. Each Update takes at most one loader from each
 * line and runs the step that the line's number stands for; with immCall set, add runs the step
 * itself and no line is touched.
 */
#include "resources/BundleLoadQueue.h"

#include <array>
#include <deque>

#include "core/DorvoDebug.h"
#include "engine/scene/World.h"
#include "resources/loading/Kept.h"

namespace dorvo {
namespace {

auto& lines() { return kept<std::array<std::deque<Ref<IDorvoLoader>>, 5>, BundleLoadQueue>(); }

void runStep(std::size_t line, IDorvoLoader& loader) {
    switch (line) {
        case 0: return loader.startLoad(true);
        case 1: return loader.laterLoad2();
        case 2: return loader.laterLoad(nullptr);
        case 3: return loader.__load22();
        default: return loader.__load23();
    }
}

}  // namespace

void BundleLoadQueue::add(std::size_t line, const Ref<IDorvoLoader>& loader) {
    DorvoDebug::loadLog("later load" + std::to_string(line + 1) + " , ", loader->resId());
    if (immCall) return runStep(line, *loader);
    // Erasing first keeps a loader at most once in a line.
    std::erase(lines()[line], loader);
    lines()[line].push_back(loader);
}

void BundleLoadQueue::removeLoader(const Ref<IDorvoLoader>& loader) {
    std::size_t removed = 0;
    for (auto& line : lines()) removed += std::erase(line, loader);
    if (removed > 0 && !loader->resId().empty()) DorvoDebug::loadLog("later uuuuunload2 , ", loader->resId());
}

void BundleLoadQueue::Update() {
    for (std::size_t line = 0; line < lines().size(); ++line) {
        if (lines()[line].empty()) continue;
        // The loader is held by its own Ref and leaves the line before its step runs, so the step
        // may add or remove loaders, itself included.
        const Ref<IDorvoLoader> loader = lines()[line].front();
        lines()[line].pop_front();
        World::guard("load step", loader.object(), [&] { runStep(line, *loader); });
    }
}

}  // namespace dorvo
