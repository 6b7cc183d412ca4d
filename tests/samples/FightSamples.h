#pragma once
#include "meta/fight/Screens.h"
#include "samples/SamplePlayer.h"

namespace samples {

inline std::vector<Sample> FightSamples() {
    return {Plain("Resume", meta::ResumeScreen), Plain("Resurrection", meta::ResurrectionScreen)};
}

}   // namespace samples
