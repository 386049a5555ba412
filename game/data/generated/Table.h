// A small read-only table from a JSON file: an array of row objects, each with all fields of its type.
#pragma once

#include <cstdint>
#include <memory>
#include <stdexcept>
#include <string>
#include <unordered_map>
#include <vector>

#include <nlohmann/json_fwd.hpp>

#include "engine/reflect/Type.h"
#include "game/core/Common.h"

namespace game::Config {

// Thrown if a field of a row is missing or has the wrong type, or if two rows have the same ID.
class TableError : public std::runtime_error {
  public:
    using std::runtime_error::runtime_error;
};

// Returns a number for a row type, computed from the type's name.
int32_t TypeId(const Type& rowType);
// Returns the row as text for the log, such as "{ ID:3,ModelType:bow,}".
std::string RowText(const Type& type, const void* row);

// Returns the rows of a file: the elements of an array, or the members of an object.
std::vector<const nlohmann::ordered_json*> Rows(const nlohmann::ordered_json& fileJson);
// Fills a row's fields in the order of their declaration. Throws at the first one that is missing or has the
// wrong type.
void ReadRow(const nlohmann::ordered_json& rowJson, const RecordType& type, void* row);

template <class Row>
class Table {
  public:
    explicit Table(const nlohmann::ordered_json& fileJson) {
        for (const nlohmann::ordered_json* rowJson : Rows(fileJson)) {
            auto row = std::make_shared<Row>();
            ReadRow(*rowJson, RecordOf<Row>(), row.get());
            if (!rowsById_.emplace(row->ID, row).second)
                throw TableError("ID " + std::to_string(row->ID) + " occurs twice");
            rows_.push_back(std::move(row));
        }
    }

    // Returns the rows in the order of the file.
    const std::vector<std::shared_ptr<const Row>>& DataList() const { return rows_; }
    const std::unordered_map<int32_t, std::shared_ptr<const Row>>& DataMap() const { return rowsById_; }

    // Throws if there is no such row.
    const Row& Get(int32_t id) const {
        if (const Row* row = GetOrDefault(id)) return *row;
        throw std::out_of_range(TypeOf<Row>().name + " has no row " + std::to_string(id));
    }
    const Row& operator[](int32_t id) const { return Get(id); }
    const Row* GetOrDefault(int32_t id) const {
        auto found = rowsById_.find(id);
        return found == rowsById_.end() ? nullptr : found->second.get();
    }

  private:
    std::vector<std::shared_ptr<const Row>> rows_;
    std::unordered_map<int32_t, std::shared_ptr<const Row>> rowsById_;
};

} // namespace game::Config
