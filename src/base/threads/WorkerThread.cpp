#include "base/threads/WorkerThread.h"

#include "base/tasks/Wait.h"

namespace base {

void EndWorkItem() {
    Scope::CancelRoutinesOfClosed();
    Scope::FreeClosed();
    Object::DeleteReleased();
}

void EndWorkerThread() {
    EndWorkItem();
    EndWorkItem();   // so that what was closed last can end too
    GivePoolBack();
}

}   // namespace base
