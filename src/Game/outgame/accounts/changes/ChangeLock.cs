using Engine;

namespace OutGame.Auth;

/// <summary>
/// Lets one change of the account go on at a time. A sign-in that nobody has asked for waits for its end: it would let
/// in whoever is signed in at that moment, and take the change for done. What the next games must know of a change is
/// in <see cref="OpenChange"/>, which lasts longer.
/// </summary>
sealed class ChangeLock
{
    TaskCompletionSource? _change;

    /// <summary>False when another change is under way.</summary>
    public bool TryBegin()
    {
        if (_change is not null)
            return false;
        _change = new(TaskCreationOptions.RunContinuationsAsynchronously);
        return true;
    }

    public void End()
    {
        _change?.SetResult();
        _change = null;
    }

    /// <summary>
    /// Waits until no change is under way. After one that begins the game anew that is never: the next game finds out
    /// who plays.
    /// </summary>
    public async Task WaitForEnd()
    {
        while (_change is { } change)
            await change.Task;
        if (Game.Current.Application.RestartScene is not null)
            await Task.Delay(Timeout.InfiniteTimeSpan, Game.Current.Clock);
    }
}
