#pragma once
#include "platform/scene/Handle.h"
#include "platform/ui/Canvas.h"

namespace engine {

/// Draws a part of a page over every popup and the dark around it, but below the messages that speak of it: what a
/// lesson points at, or what a popup explains. The veil of a lesson has the order 81 in its template. It ends when it
/// is disposed, and not before.
class UiRenderOnTopSession {
public:
    UiRenderOnTopSession() = default;
    explicit UiRenderOnTopSession(platform::Canvas& part)
        : _part(part), _hadOwnOrder(part.HasOwnOrder()), _order(part.Order()) {
        part.SetOrder(82);
    }
    /// The part stands where it stood.
    void Dispose() {
        if (_part && _hadOwnOrder) _part->SetOrder(_order);
        else if (_part) _part->DropOrder();
        _part = {};
    }

private:
    platform::Handle<platform::Canvas> _part;
    bool _hadOwnOrder = false;
    int _order = 0;
};

}   // namespace engine
