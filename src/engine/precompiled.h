// Headers that nearly every source file needs; each file still includes what it uses.
#pragma once
#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <coroutine>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/object/ClassOf.h"
#include "engine/object/Object.h"
#include "engine/object/Value.h"

// With sanitizers, compiling these anew in every file takes a good part of the build.
#ifdef DORVO_SANITIZE
extern template class std::basic_string<char>;
extern template class std::basic_string_view<char>;
extern template class std::vector<std::string>;
extern template class std::vector<dorvo::Value>;
#endif
