using OutGame.Auth;
using OutGame.Backend;

/// <summary>Whether the server counts as much satiety as this device shows.</summary>
sealed class KnownSatiety
{
    int _reads,
        _changes,
        _account = -1;

    public bool IsTrue =>
        _account == AccountScopedCacheCoordinator.CurrentGeneration
        && _reads == 0
        && !DurableOutboundQueue.HasPendingSatietyForUid(PurseCalls.Uid);

    /// <summary>Gives what <see cref="EndRead"/> wants to know.</summary>
    public (int Account, int Changes) BeginRead()
    {
        _reads++;
        return (AccountScopedCacheCoordinator.CurrentGeneration, _changes);
    }

    /// <param name="isTold">False for a refusal, and without an answer that could be used.</param>
    public void EndRead((int Account, int Changes) begun, bool isTold)
    {
        _reads--;
        _account = isTold && begun.Changes == _changes ? begun.Account : -1;
    }

    /// <param name="isGranted">A refusal tells how much there is, but something was wrong before.</param>
    public void Tell(bool isGranted) => _account = isGranted ? AccountScopedCacheCoordinator.CurrentGeneration : -1;

    public void Change() => (_changes, _account) = (_changes + 1, -1);
}
