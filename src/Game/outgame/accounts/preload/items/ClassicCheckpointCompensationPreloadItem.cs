/*
 * Has the server settle the debt, then copies the claimed floors into the local save and signals
 * the letters to the mail service. No answer, or one that isn't enabled, changes nothing.
 */
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>Claims what is owed for checkpoints that once paid too little.</summary>
public sealed class ClassicCheckpointCompensationPreloadItem : CampPreloadItem
{
    public override async Task RunAsync()
    {
        ServerAnswer<RunClaimClassicCheckpointCompensationResponse> answer = await BackendClient.Ask(
            BackendClients.Save.ClaimClassicCheckpointCompensationAsync(CancellationToken.None)
        );
        if (answer.Granted is not { enabled: true } owed)
            return;
        foreach (SaveSnapshotClassicCheckpointClaimEntry claim in owed.checkpointClaims ?? [])
            SaveLoadDataManager.Instance.ApplyClassicCheckpointClaimedThrough(
                claim.challengeLevel,
                claim.claimedThroughFloor
            );
        // A mailId of "a" is signalled as ["a"] and the list is ignored; an empty one passes
        // addedMailIds on.
        MailService.OnMailWriteSignal(owed.mailId.Length > 0 ? [owed.mailId] : owed.addedMailIds, mailboxChanged: null);
    }
}
