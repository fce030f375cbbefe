#pragma once

#include "engine/loop/task.h"

#include <functional>
#include <string>

// Waits for somebody outside of the program until he has answered. Whoever takes longer than ten seconds is named in
// the log, and the answer is false: go on without him.
Task<bool> AnswersInTime(std::string who, std::function<bool()> hasAnswered);

template <class T>
Task<bool> AnswersInTime(std::string who, const Task<T>& answer)
{
    return AnswersInTime(std::move(who), [answer] { return answer.IsDone(); });
}
