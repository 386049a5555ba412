// Things that pop up once their conditions hold.
#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "game/core/Common.h"

namespace game {

// Functions can't be compared: a condition is known by its handle.
//
//     Predicate isRich = Condition([] { return Gold() > 1000; });
//     list.Add(isRich);
//     list.Remove(isRich);
using Predicate = std::shared_ptr<const std::function<bool()>>;
inline Predicate Condition(std::function<bool()> test) {
    return std::make_shared<const std::function<bool()>>(std::move(test));
}

class PredicateList {
  public:
    void Add(const Predicate& condition) {
        if (!Contain(condition)) predicates.push_back(condition);
    }
    void Remove(const Predicate& condition) { std::erase(predicates, condition); }
    void Replace(const Predicate& org, const Predicate& condition) { // the new one comes last
        if (std::erase(predicates, org)) predicates.push_back(condition);
    }
    bool Contain(const Predicate& condition) const {
        return std::ranges::find(predicates, condition) != predicates.end();
    }
    // Asked in order, and no further than needed.
    bool IsReachOr() const { return std::ranges::any_of(predicates, Holds); }
    bool IsReachAnd() const { return std::ranges::all_of(predicates, Holds); }

  private:
    static bool Holds(const Predicate& condition) { return (*condition)(); }
    std::vector<Predicate> predicates;
};

class PopupAction;

class IPopupObject {
  public:
    virtual ~IPopupObject() = default;
    virtual PredicateList& predicate() = 0;
    virtual bool isShow() const = 0;
    virtual std::unique_ptr<PopupAction> Popup() = 0; // none while a condition doesn't hold
    virtual bool IsReachPredicate() = 0;
    virtual void AddPredicate(const Predicate& condition) = 0;
    virtual void RemovePredicate(const Predicate& condition) = 0;
    virtual bool ContainPredicate(const Predicate& condition) = 0;
};

class PopupAction {
  public:
    explicit PopupAction(IPopupObject& object) : popup(object) {}
    IPopupObject& popup;
    Event<IPopupObject&> onStart, onComplete;

    // Each handler is listed once, the latest last.
    template <class C, class B>
    PopupAction& OnStart(C* owner, void (B::*method)(IPopupObject&)) {
        onStart.Add(owner, method);
        return *this;
    }
    template <class C, class B>
    PopupAction& OnComplete(C* owner, void (B::*method)(IPopupObject&)) {
        onComplete.Add(owner, method);
        return *this;
    }
};

} // namespace game
