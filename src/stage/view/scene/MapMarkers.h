#pragma once
// For those who want tiles marked without knowing who shows it.
#include "base/Event.h"
#include "rules/view/IMarkers.h"

namespace battle {

/// Stands in for a factory that is chosen later.
class AreaMarkerFactoryProxy final : public virtual IAreaMarkerFactory {
public:
    Ref<IAreaMarkerFactory> AreaMarkerFactoryImplementation;

    Ref<IAreaMarkerView> GetAreaMarker(MarkType type, MarkLayer layer) override {
        return AreaMarkerFactoryImplementation->GetAreaMarker(type, layer);
    }
};

class IMapMarkerReadOnly : public virtual Object {
public:
    virtual Event<const MapMarksInfo&>& MarksChangedEvent() = 0;
};

class IMapMarker : public virtual IMapMarkerReadOnly {
public:
    virtual void ChangeMapMarks(const MapMarksInfo& marksInfo) = 0;
};

class MapMarker final : public virtual IMapMarker {
public:
    Event<const MapMarksInfo&>& MarksChangedEvent() override { return _marksChanged; }
    void ChangeMapMarks(const MapMarksInfo& marksInfo) override { _marksChanged.Raise(marksInfo); }

private:
    Event<const MapMarksInfo&> _marksChanged;
};

class IMapMarkerController : public virtual Object {
public:
    virtual void SetMapMarks(std::span<const TilePosition> positions, MarkType type) = 0;
    virtual void ResetMarks() = 0;
};

/// Something that can be marked itself.
class IMarkable : public virtual Object {
public:
    virtual void SetMark(MarkType type, MarkLayer layer) = 0;
    virtual void ResetMark(MarkLayer layer) = 0;
};

}   // namespace battle
