/*
 * Tells which state an animator's layer is in and lets coroutines wait for one. In a transition a
 * layer has both a current and a next state, and both questions rest on the same test of the two.
 * The waits look before they first yield, then once per frame.
 */
#include "game/framework/helpers/animator_extensions.h"

namespace AnimatorExtensions
{
bool IsInState(Animator& animator, AnimationName state, int layerIndex, bool canTransitionTo, bool canTransitionFrom)
{
    if (!animator.GetObject().IsActiveInTree())
        return false;
    bool moving = animator.IsInTransition(layerIndex);
    bool current = animator.CurrentState(layerIndex).Is(state);
    bool next = animator.NextState(layerIndex).Is(state);
    // A state that a flag rules out counts only while the layer is at rest: without
    // canTransitionFrom, the current state gives true until its transition starts, then false.
    if ((current && !canTransitionFrom) || (next && !canTransitionTo))
        return !moving;
    return current || next;
}

bool IsExitingOrExitedState(Animator& animator, AnimationName state, int layerIndex)
{
    // An inactive object is in no state, so the answer for it is true.
    return !IsInState(animator, state, layerIndex, true, false);
}

void SetBoolWithUpdate(Animator& animator, AnimationName parameter, bool value)
{
    animator.SetBool(parameter, value);
    animator.Evaluate();
}

static bool Plays(const Ref<Animator>& animator, const CancelToken& token)
{
    return !token.IsCancelled() && animator && animator->IsRunning();
}

Task<> WaitAnimationCompleteAsync(Ref<Animator> animator, int _expectedStateHash, CancelToken _cancellationToken)
{
    for (; Plays(animator, _cancellationToken); co_await NextFrame())
    {
        PlayedState played = animator->CurrentState();
        // A hash of 0 accepts whichever state is playing.
        if ((_expectedStateHash == 0 || played.Is(_expectedStateHash)) && played.NormalizedTime() >= 1)
            co_return;
    }
}

Task<> WaitForStateAsync(Ref<Animator> animator, int _waitStateHash, CancelToken _cancellationToken)
{
    while (Plays(animator, _cancellationToken) && !animator->CurrentState().Is(_waitStateHash))
        co_await NextFrame();
}
} // namespace AnimatorExtensions
