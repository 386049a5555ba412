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
        while (rows_.size() <= index)
            rows_.push_back(Instantiate(templateRow_->object, parent_)->template Get<Cell>());
        rows_[index]->object->SetActive(true);
        return *rows_[index];
    }
    void HideFrom(size_t index) {
        for (; index < rows_.size(); ++index) rows_[index]->object->SetActive(false);
    }

    void EachShown(const std::function<void(Cell&)>& action) {
        for (size_t i = 0; i < rows_.size() && rows_[i]->object->ActiveSelf(); ++i) action(*rows_[i]);
    }

    // Fades in the visible rows, one after the other.
    void FadeIn() {
        for (size_t i = 0; i < rows_.size() && rows_[i]->object->ActiveSelf(); ++i)
            game::FadeIn(rows_[i]->object, i);
    }

  private:
    const Ref<Cell>& templateRow_;
    const Ref<SceneObject>& parent_;
    std::vector<Ref<Cell>> rows_;
};

} // namespace game
