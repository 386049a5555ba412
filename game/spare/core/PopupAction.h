// Popups that can be opened only while their conditions hold.
#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Event.h"
#include "game/core/Common.h"

namespace game {

// A condition, held by a pointer because functions can't be compared:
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
    // `org` is the condition to remove. The new one is added at the end.
    void Replace(const Predicate& org, const Predicate& condition) {
        if (std::erase(predicates, org)) predicates.push_back(condition);
    }
    bool Contain(const Predicate& condition) const {
        return std::ranges::find(predicates, condition) != predicates.end();
    }
    // These check the conditions in order, and stop as soon as the result is known.
    bool IsReachOr() const { return std::ranges::any_of(predicates, IsFulfilled); }
    bool IsReachAnd() const { return std::ranges::all_of(predicates, IsFulfilled); }

  private:
    static bool IsFulfilled(const Predicate& condition) { return (*condition)(); }
    std::vector<Predicate> predicates;
};

class PopupAction;

class IPopupObject {
  public:
    virtual ~IPopupObject() = default;
    virtual PredicateList& predicate() = 0;
    virtual bool isShow() const = 0;
    virtual std::unique_ptr<PopupAction> Popup() = 0; // null if a condition doesn't hold
    virtual bool IsReachPredicate() = 0;
    virtual void AddPredicate(const Predicate& condition) = 0;
    virtual void RemovePredicate(const Predicate& condition) = 0;
    virtual bool ContainPredicate(const Predicate& condition) = 0;
};

// Returned by `IPopupObject::Popup`, to listen for the popup's start and end. Nothing raises these events.
class PopupAction {
  public:
    explicit PopupAction(IPopupObject& object) : popup(object) {}
    IPopupObject& popup;
    Event<IPopupObject&> onStart, onComplete;

    // Adding a handler again moves it to the end.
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
