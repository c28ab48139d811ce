#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

class ByteArray;

/// The types that a field of a message can have, as the log names them.
struct ByteDataConst {
    static constexpr std::string_view data_type_short = "short";
    static constexpr std::string_view data_type_string = "string";
    static constexpr std::string_view data_type_int = "int";
    static constexpr std::string_view data_type_double = "double";
    static constexpr std::string_view data_type_byte = "byte";
    static constexpr std::string_view data_type_byteArray = "byteArray";
    static constexpr std::string_view data_type_long = "long";
    static constexpr std::string_view data_type_float = "float";
};

/// One field of a message: a value and its type. Finished ones wait in a pool for each type, on the main thread.
class ByteDataBase {
public:
    using Item = std::unique_ptr<ByteDataBase>;
    using Items = std::vector<Item>;
    /// Of no type: it writes nothing, and no pool takes it.
    explicit ByteDataBase(Value data = {}) : data(std::move(data)) {}
    virtual ~ByteDataBase() = default;
    virtual void write(ByteArray& buffer) const {}

    /// None, with an error in the log, for a type that there isn't.
    static Item getOne(std::string_view type, Value data);
    static void addOne(Item item);
    /// Empties the list, into the pools while they are on.
    static void cacheList(Items& items);
    /// How many are idle.
    static std::int32_t getTotal();
    /// Logs the size of each pool.
    static void log();
    /// The fields as the log shows them. Texts give only their length: passwords are among them.
    static std::string toText(const Items& items);

    Value data;
    std::string_view type;
    static inline bool flag5 = true;  // whether the pools are used

private:
    std::size_t pool_ = SIZE_MAX;
};

}  // namespace dorvo
