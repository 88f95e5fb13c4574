using System.Collections;
using Engine;

/// <summary>A dot for news that only the server knows.</summary>
/// <param name="delaySeconds">Spreads the questions, since each arrival asks the server for many things.</param>
public abstract class AskedDot(CampPinTarget door, float delaySeconds) : CampDot(door)
{
    Routine? _asking;

    /// <summary>Whether something has changed since the server was asked.</summary>
    bool _isDoubted;

    /// <summary>
    /// Asks the server. If an answer is still on its way, it may be out of date, so the server is asked once more.
    /// </summary>
    public override void Look()
    {
        if (_asking is { HasEnded: false })
            _isDoubted = true;
        else
            _asking = Run(Co_Ask(0));
    }

    /// <summary>Null when the server gives no answer. Then the dot stays as it is.</summary>
    protected abstract Task<bool?> Ask();

    protected override void Enabled() => _asking = Run(Co_Ask(delaySeconds));

    IEnumerator Co_Ask(float delay)
    {
        if (delay > 0)
            yield return Wait.RealSeconds(delay);
        Task<bool?> asked;
        do
        {
            _isDoubted = false;
            asked = Ask();
            yield return asked;
        } while (_isDoubted);
        if (asked.Result is { } isWaiting)
            Show(isWaiting);
    }
}
