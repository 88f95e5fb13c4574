using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Knows whether the satiety that this device shows is what the server counts. That isn't certain after a change that
/// the server hasn't confirmed, nor while an answer is on its way.
/// </summary>
sealed class KnownSatiety
{
    /// <summary>How many readings are on their way, and how many changes this device has made.</summary>
    int _reads,
        _changes;

    /// <summary>Whether the server has told the satiety since the last change.</summary>
    bool _isTold;

    public bool IsTrue =>
        _isTold && _reads == 0 && !DurableOutboundQueue.HasPendingSatietyForUid(AuthRuntimeContext.Uid);

    /// <summary>Must be followed by <see cref="EndRead"/>, which needs the returned number of changes.</summary>
    public int BeginRead()
    {
        _reads++;
        return _changes;
    }

    /// <param name="changes">The number that <see cref="BeginRead"/> has returned.</param>
    /// <param name="isTold">False if the server has refused, or if there was no usable answer.</param>
    public void EndRead(int changes, bool isTold)
    {
        _reads--;
        _isTold = isTold && changes == _changes;
    }

    /// <summary>Called when the answer to a change has told the satiety.</summary>
    /// <param name="isGranted">After a refusal, the satiety has to be read again before it counts as certain.</param>
    public void Tell(bool isGranted) => _isTold = isGranted;

    /// <summary>Called when this device has changed the satiety by itself.</summary>
    public void Change()
    {
        _changes++;
        _isTold = false;
    }
}
