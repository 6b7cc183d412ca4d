/*
 * Stores a screen's preset id and show arguments in its builder's data, under the keys of
 * ScreenPrecedentArgNames.
 */
#include "engine/ui/ScreenUtils.h"

namespace engine {

IPrecedentBuilder& SetScreenTransformPreset(IPrecedentBuilder& builder, const std::string& presetId) {
    return builder.SetData(ScreenPrecedentArgNames::TransformPresetId, presetId);
}
IPrecedentBuilder& SetShowArgs(IPrecedentBuilder& builder, Arguments args) {
    return builder.SetData(ScreenPrecedentArgNames::ShowArgs, std::move(args));
}

}   // namespace engine
