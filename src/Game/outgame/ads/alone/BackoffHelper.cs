/*
 * Runs an action after a wait on the host's routine and lengthens the next wait, until Reset
 * returns to the first delay; at most one wait is pending.
 */
using System.Collections;
using Engine;

namespace OutGame.Ads;

/// <summary>Tries again, each time after twice as long. The time stands still while play is paused.</summary>
sealed class BackoffHelper(Component host, float initialDelaySeconds, float maxDelaySeconds)
{
    readonly float _first = Math.Max(0.1f, initialDelaySeconds);
    float _delay = Math.Max(0.1f, initialDelaySeconds);
    Routine? _waiting;

    public void Retry(Action action)
    {
        Cancel();
        _waiting = host.Run(Co_Retry(action));
    }

    public void Cancel()
    {
        _waiting?.Stop();
        _waiting = null;
    }

    public void Reset()
    {
        Cancel();
        _delay = _first;
    }

    IEnumerator Co_Retry(Action action)
    {
        yield return Wait.Seconds(_delay);
        // Cleared before the action runs, since the action may call Cancel or Retry, which would
        // stop this very routine.
        _waiting = null;
        // With 1 and 30 the waits are 1, 2, 4, 8, 16, 30 and 30 seconds. A maximum below the first
        // delay counts as the first delay.
        _delay = Math.Min(2 * _delay, Math.Max(_first, maxDelaySeconds));
        action();
    }
}
