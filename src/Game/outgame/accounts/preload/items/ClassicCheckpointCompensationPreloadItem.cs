using OutGame.Auth;
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>What is owed for checkpoints that once paid too little.</summary>
public sealed class ClassicCheckpointCompensationPreloadItem : IPreloadItem
{
    public string Name => "UI_Loading_PrepareMailbox_Info";
    public bool IsRequired => false;

    public async Task RunAsync()
    {
        int account = AccountScopedCacheCoordinator.CurrentGeneration;
        RunClaimClassicCheckpointCompensationResponse owed = await BackendClients.Save.ClaimClassicCheckpointCompensationAsync(CancellationToken.None);
        if (owed is not { ok: true, enabled: true } || account != AccountScopedCacheCoordinator.CurrentGeneration) return;
        foreach (SaveSnapshotClassicCheckpointClaimEntry claim in owed.checkpointClaims ?? []) SaveLoadDataManager.InstanceOrNone?.ApplyClassicCheckpointClaimedThrough(claim.challengeLevel, claim.claimedThroughFloor);
        MailService.OnMailWriteSignal(owed.mailId.Length > 0 ? [owed.mailId] : owed.addedMailIds, mailboxChanged: null);
    }
}
