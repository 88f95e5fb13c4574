using OutGame.Backend;

namespace OutGame.IAP;

/// <summary>The letters that members get each day.</summary>
public static class MembershipLetters
{
    /// <summary>Asks the server to put today's letters into the mailbox.</summary>
    public static async Task Ensure()
    {
        ServerAnswer<MembershipEnsureDailyMailResponse> told = await BackendClient.Ask(
            BackendClients.Membership.EnsureDailyMailAsync(CancellationToken.None)
        );
        if (told.Granted is not { } answer)
            return;
        List<string> letters = answer.addedMailIds.Count > 0 ? answer.addedMailIds : answer.createdMailIds;
        if (letters.Count == 0)
            return;
        MailService.OnMailWriteSignal(letters, mailboxChanged: true);
        FixedCanvasManager.InstanceOrNone?.RequestPostRedDotRefresh();
    }
}
