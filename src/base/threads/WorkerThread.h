#pragma once

namespace base {

/// On a thread without frames: what the end of a frame does on the main thread. Call it between two pieces of work.
void EndWorkItem();
/// Whether any waits on this thread.
bool HasTasks() noexcept;
/// The last thing that a thread does which had tasks.
void EndWorkerThread();
/// Returns to the system what this thread keeps in its `Pool` for coroutine frames.
void GivePoolBack() noexcept;

}   // namespace base
