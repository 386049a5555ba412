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
std::vector<LifeCell*>& UnusedCells() {
    static auto* unusedCells = new std::vector<LifeCell*>;
    return *unusedCells;
}
} // namespace

Object::Object() {
    auto& unusedCells = UnusedCells();
    if (unusedCells.empty()) {
        lifeCell_ = &LifeCells().emplace_back();
    } else {
        lifeCell_ = unusedCells.back();
        unusedCells.pop_back();
    }
    generation_ = lifeCell_->generation;
}

Object::~Object() {
    EndLife();
}

void Object::EndLife() {
    if (lifeCell_->generation != generation_) return;
    ++lifeCell_->generation;
    UnusedCells().push_back(lifeCell_);
}

void FailMissing(const char* mangledTypeName) {
    throw MissingReference("used a reference to nothing, or to something destroyed (" +
                           ReadableName(mangledTypeName) + ")");
}

} // namespace engine
