using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>The letter that members get each day.</summary>
public sealed class MembershipDailyMailPreloadItem : IPreloadItem
{
    public string Name => "UI_Loading_PrepareMailbox_Info";
    public bool IsRequired => false;

    public async Task RunAsync()
    {
        MembershipEnsureDailyMailResponse sent = await FirebaseMembershipBackendClient.Instance.EnsureDailyMailAsync(CancellationToken.None);
        if ((sent.addedMailIds.Count > 0 ? sent.addedMailIds : sent.createdMailIds) is { Count: > 0 } letters) MailService.OnMailWriteSignal(letters, mailboxChanged: true);
    }
}
