using OutGame.Auth;
using OutGame.Backend;

/// <summary>Whether the server counts as much satiety as this device shows.</summary>
sealed class KnownSatiety
{
    int _reads,
        _changes;
    bool _isTold;

    public bool IsTrue =>
        _isTold && _reads == 0 && !DurableOutboundQueue.HasPendingSatietyForUid(AuthRuntimeContext.Uid);

    /// <summary>Gives the number that <see cref="EndRead"/> wants to know.</summary>
    public int BeginRead()
    {
        _reads++;
        return _changes;
    }

    /// <param name="isTold">False for a refusal, and without an answer that could be used.</param>
    public void EndRead(int changes, bool isTold)
    {
        _reads--;
        _isTold = isTold && changes == _changes;
    }

    /// <param name="isGranted">A refusal tells how much there is, but something was wrong before.</param>
    public void Tell(bool isGranted) => _isTold = isGranted;

    public void Change() => (_changes, _isTold) = (_changes + 1, false);
}
