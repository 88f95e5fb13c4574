using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>Asks the server for new letters that go to all players, usually at most once a minute.</summary>
sealed class MailSync : IForgetsAnswers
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

    void IForgetsAnswers.ForgetAnswers() => Invalidate();

    async Task<int> Ask()
    {
        ServerAnswer<MailSyncResponse> told = await BackendClient.Ask(
            BackendClients.Mail.SyncGlobalAsync(CancellationToken.None)
        );
        if (told.Granted is not { } answer)
            return 0;
        MailService.OnMailWriteSignal(answer.addedMailIds, mailboxChanged: null);
        // Must be set last, because the signal above resets it.
        _restsUntil = Game.Current.Clock.RealTime + RestSeconds;
        return answer.addedMailIds.Count;
    }
}
