#pragma once

namespace base {

/// A place in a list, as a base class: it costs no memory of its own and leaves the list by itself. `Tag` tells several
/// places of one object apart. A copy starts outside any list.
template <class Tag>
class Link {
public:
    Link() noexcept : _before(this), _after(this) {}
    Link(const Link&) noexcept : Link() {}
    Link& operator=(const Link&) noexcept { return *this; }
    ~Link() { Leave(); }

    bool Alone() const noexcept { return _after == this; }
    void Leave() noexcept {
        _before->_after = _after;
        _after->_before = _before;
        _before = _after = this;
    }

private:
    template <class T, class OtherTag>
    friend class LinkList;
    Link* _before;
    Link* _after;
};

/// Objects in the order in which they were appended.
template <class T, class Tag>
class LinkList {
public:
    bool Empty() const noexcept { return _ends.Alone(); }
    T* First() const noexcept { return Empty() ? nullptr : static_cast<T*>(_ends._after); }
    T* Last() const noexcept { return Empty() ? nullptr : static_cast<T*>(_ends._before); }
    T* After(T& item) const noexcept {
        Link<Tag>* next = static_cast<Link<Tag>&>(item)._after;
        return next == &_ends ? nullptr : static_cast<T*>(next);
    }

    void Append(T& item) noexcept {
        Link<Tag>& link = item;
        link.Leave();
        link._before = _ends._before;
        link._after = &_ends;
        link._before->_after = link._after->_before = &link;
    }

    /// Moves all items of `other` in front of this list's own.
    void TakeInFront(LinkList& other) noexcept {
        if (other.Empty()) return;
        Link<Tag>* first = other._ends._after;
        Link<Tag>* last = other._ends._before;
        other._ends._before = other._ends._after = &other._ends;
        last->_after = _ends._after;
        first->_before = &_ends;
        _ends._after->_before = last;
        _ends._after = first;
    }

private:
    Link<Tag> _ends;
};

}   // namespace base
