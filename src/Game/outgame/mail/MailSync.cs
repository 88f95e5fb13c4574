using Engine;
using OutGame.Backend;

/// <summary>Asks for letters to everybody, at most once a minute.</summary>
sealed class MailSync
{
    const double RestSeconds = 60;

    double _restsUntil;
    Task<int>? _running;

    public Task<int> Run(bool isWanted)
    {
        if (!isWanted && !Game.Current.Clock.IsRealOver(_restsUntil))
            return Task.FromResult(0);
        return _running is { IsCompleted: false } ? _running : _running = Ask();
    }

    public void Invalidate() => _restsUntil = 0;

    async Task<int> Ask()
    {
        ServerAnswer<MailSyncResponse> told = await BackendClient.Ask(
            FirebaseMailBackendClient.Instance.SyncGlobalAsync(CancellationToken.None)
        );
        if (told.Granted is not { } answer)
            return 0;
        MailService.OnMailWriteSignal(answer.addedMailIds, mailboxChanged: null);
        // The rest begins only now, since the signal would have ended it.
        _restsUntil = Game.Current.Clock.RealTime + RestSeconds;
        return answer.addedMailIds.Count;
    }
}
