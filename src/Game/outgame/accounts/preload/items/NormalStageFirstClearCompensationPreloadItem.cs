/*
 * Claims the compensation, hands the returned progress to the campaign service to be saved at
 * once, and signals the new letters. Without an answer nothing is touched.
 */
using OutGame.Backend;

namespace OutGame.Boot;

/// <summary>Claims what is owed for stages that were cleared before first clears were rewarded.</summary>
public sealed class NormalStageFirstClearCompensationPreloadItem : CampPreloadItem
{
    public override async Task RunAsync()
    {
        ServerAnswer<RunClaimNormalStageFirstClearCompensationResponse> answer = await BackendClient.Ask(
            BackendClients.Save.ClaimNormalStageFirstClearCompensationAsync(CancellationToken.None)
        );
        if (answer.Granted is not { } owed)
            return;
        CampaignProgressService.Take(owed.campaignProgress, answer.Asked, saveImmediately: true);
        // The list goes first here and mailId counts only when the list is null or empty; null is
        // passed when neither names a letter.
        MailService.OnMailWriteSignal(
            owed.addedMailIds is { Count: > 0 } letters ? letters
                : owed.mailId.Length > 0 ? [owed.mailId]
                : null,
            mailboxChanged: null
        );
    }
}
