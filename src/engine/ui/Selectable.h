#pragma once
#include "engine/Fwd.h"

namespace engine {

/// Something that shows whether it is the chosen one.
class ISelectable : public virtual Object {
public:
    virtual void Select() = 0;
    virtual void Unselect() = 0;
};

// What a list offers of which one item is chosen, by its place or by itself.

class IIndexSelectableCollection : public virtual Object {
public:
    virtual int FocusedIndex() const = 0;
    virtual void SetFocusedIndex(int index) = 0;
};

template <class T>
class IItemSelectableCollection : public virtual Object {
public:
    virtual const T& SelectedItem() const = 0;
    virtual void SetSelectedItem(const T& item) = 0;
};

template <class T>
class IItemSearchSelectableCollection : public virtual Object {
public:
    /// One that is not in the list changes nothing.
    virtual void FindAndFocus(const T& item) = 0;
};

}   // namespace engine
