#pragma once

#include "engine/loop/waits.h"
#include "engine/scene/animator.h"

namespace AnimatorExtensions
{
// Whether a layer is in a state. One that it is just going into or coming out of counts only as long as the flag says.
// An animator whose object is switched off is in none.
bool IsInState(Animator& animator, AnimationName state, int layerIndex = 0, bool canTransitionTo = true,
               bool canTransitionFrom = true);
bool IsExitingOrExitedState(Animator& animator, AnimationName state, int layerIndex = 0);

// Takes effect in this frame.
void SetBoolWithUpdate(Animator& animator, AnimationName parameter, bool value);

// Done when the first layer has played its state to the end: the expected one, where one is given. Both waits are also
// over, without an error, when they are cancelled and when the animator doesn't run any more.
Task<> WaitAnimationCompleteAsync(Ref<Animator> animator, int _expectedStateHash = 0,
                                  CancelToken _cancellationToken = {});
Task<> WaitForStateAsync(Ref<Animator> animator, int _waitStateHash, CancelToken _cancellationToken = {});
} // namespace AnimatorExtensions
