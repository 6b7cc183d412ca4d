#pragma once
// Everything about tasks: what a task is, how it is cancelled, what it can wait for.
#include "base/tasks/Cancellation.h"
#include "base/tasks/Combine.h"
#include "base/tasks/Frames.h"
#include "base/tasks/Sources.h"
#include "base/tasks/Task.h"
