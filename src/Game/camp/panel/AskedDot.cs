using System.Collections;
using Engine;

/// <summary>A dot of which only the server can tell.</summary>
/// <param name="delaySeconds">Whoever comes home is asked for many things at once.</param>
public abstract class AskedDot(CampPinTarget door, float delaySeconds) : CampDot(door)
{
    Routine? _asking;
    bool _isDoubted;

    /// <summary>While it asks, it asks once more, and only the last answer counts.</summary>
    public override void Look()
    {
        if (_asking is { HasEnded: false })
            _isDoubted = true;
        else
            _asking = Run(Co_Ask(0));
    }

    /// <summary>Null when nobody can say, and the dot stays as it was.</summary>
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
