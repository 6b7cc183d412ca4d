#pragma once
#include "engine/ui/ScreenUtils.h"

namespace screens {
class HeroScreenPresenter;
}

namespace meta {

using engine::ScreenOf;
inline constexpr ScreenOf<screens::HeroScreenPresenter, void()> HeroScreen;

}   // namespace meta
