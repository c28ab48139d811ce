// Headers that nearly every source file needs; each file still includes what it uses.
#pragma once
#include <algorithm>
#include <atomic>
#include <cmath>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/object/ClassOf.h"
#include "engine/object/Object.h"
#include "engine/object/Value.h"
