using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>What is owed for checkpoints that once paid too little.</summary>
public sealed class ClassicCheckpointCompensationPreloadItem : IPreloadItem
{
    public string Name => "UI_Loading_PrepareMailbox_Info";
    public bool IsRequired => false;

    public async Task RunAsync()
    {
        RunClaimClassicCheckpointCompensationResponse owed = await BackendClients.Save.ClaimClassicCheckpointCompensationAsync(CancellationToken.None);
        if (owed is { ok: true, enabled: true }) MailService.OnMailWriteSignal(owed.mailId.Length > 0 ? [owed.mailId] : owed.addedMailIds, mailboxChanged: null);
    }
}
