#include "engine/script/ScriptWeight.h"

#include <algorithm>
#include <atomic>
#include <lua.hpp>

#include "engine/drawing/Texture.h"
#include "engine/object/ClassOf.h"
#include "engine/sound/SoundClip.h"

namespace dorvo {
namespace {

constexpr std::size_t smallestStep = 64 << 10, largestStep = 256 << 20;
std::atomic<std::size_t> owed = 0;

std::size_t weightOf(const Object& object) {
    const ClassInfo& info = object.classInfo();
    if (info.isA(classOf<List>())) return info.size + static_cast<const List&>(object).items.size() * sizeof(Value);
    // What is held elsewhere as well doesn't go with the handle: looking at a large asset must not cost a collection.
    // One reference is the handle's, and one or two belong to the call that hands it over.
    if (object.references() > 3) return info.size;
    if (info.isA(classOf<Texture>())) {
        auto& texture = static_cast<const Texture&>(object);
        return info.size + sizeof(Color32) * texture.width() * texture.height();
    }
    if (info.isA(classOf<SoundClip>()))
        if (auto& file = static_cast<const SoundClip&>(object).file()) return info.size + file->size();
    return info.size;
}

}  // namespace

void ScriptWeight::add(std::size_t bytes) { owed.fetch_add(bytes, std::memory_order_relaxed); }

void ScriptWeight::handedOver(lua_State* script, const Object& object) {
    add(weightOf(object));
    if (owed.load(std::memory_order_relaxed) < smallestStep) return;
    std::size_t bytes = std::min(owed.exchange(0, std::memory_order_relaxed), largestStep);
    // A step would start a collector again that a script has stopped.
    if (lua_gc(script, LUA_GCISRUNNING, 0)) lua_gc(script, LUA_GCSTEP, static_cast<int>(bytes >> 10));
}

}  // namespace dorvo
