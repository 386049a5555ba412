// The rows of a list, copied from a hidden row of the layout. Rows are created when needed, and reused later:
//
//     ListRows<HunterTaskItem> rows{Cell, CellParent}; // two fields of the window
//     for (size_t i = 0; i < tasks.size(); ++i) rows.At(i).Show(tasks[i]);
//     rows.HideFrom(tasks.size());
#pragma once

#include <functional>
#include <vector>

#include "engine/scene/World.h"
#include "game/core/Common.h"
#include "game/ui/widgets/Appear.h"

namespace game {

template <class Cell>
class ListRows {
  public:
    ListRows(const Ref<Cell>& templateRow, const Ref<SceneObject>& parent)
        : templateRow_(templateRow), parent_(parent) {}

    // Returns a row and shows it. A reused row still has its old content.
    Cell& At(size_t index) {
        while (cells_.size() <= index)
            cells_.push_back(Instantiate(templateRow_->object, parent_)->template Get<Cell>());
        cells_[index]->object->SetActive(true);
        return *cells_[index];
    }
    void HideFrom(size_t index) {
        for (; index < cells_.size(); ++index) cells_[index]->object->SetActive(false);
    }

    void EachShown(const std::function<void(Cell&)>& action) {
        for (size_t i = 0; i < cells_.size() && cells_[i]->object->ActiveSelf(); ++i) action(*cells_[i]);
    }

    // Fades in the visible rows, one after the other.
    void FadeIn() {
        for (size_t i = 0; i < cells_.size() && cells_[i]->object->ActiveSelf(); ++i)
            game::FadeIn(cells_[i]->object, i);
    }

  private:
    const Ref<Cell>& templateRow_;
    const Ref<SceneObject>& parent_;
    std::vector<Ref<Cell>> cells_;
};

} // namespace game
