#include "engine/base/Ref.h"

#include <deque>
#include <vector>

#include "engine/reflect/Type.h"

namespace engine {

namespace {
// These lists are never freed, because references in static variables may be checked while the program exits.
std::deque<LifeCell>& LifeCells() {
    static auto* cells = new std::deque<LifeCell>;
    return *cells;
}
std::vector<LifeCell*>& FreeCells() {
    static auto* freeCells = new std::vector<LifeCell*>;
    return *freeCells;
}
} // namespace

Object::Object() {
    auto& freeCells = FreeCells();
    if (freeCells.empty()) {
        cell_ = &LifeCells().emplace_back();
    } else {
        cell_ = freeCells.back();
        freeCells.pop_back();
    }
    generation_ = cell_->generation;
}

Object::~Object() {
    EndLife();
}

void Object::EndLife() {
    if (cell_->generation != generation_) return;
    ++cell_->generation;
    FreeCells().push_back(cell_);
}

void FailMissing(const char* type) {
    throw MissingReference("used a reference to nothing, or to something destroyed (" + ReadableName(type) +
                           ")");
}

} // namespace engine
