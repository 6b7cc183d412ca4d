// Objects without an owner are deleted at the end of a frame. Tests of plain rules run no frames, so each test ends
// one; what is still alive at the end of the program is reported as a leak.
#include "base/Object.h"

namespace {

class DeletesReleased : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override { base::Object::DeleteReleased(); }
};

const bool kListens = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new DeletesReleased);
    return true;
}();

}   // namespace
