using OutGame.Backend;

namespace OutGame.IAP;

/// <summary>Members get a letter each day.</summary>
public static class MembershipLetters
{
    /// <summary>Those of today are in the mailbox afterwards, if the server could be asked.</summary>
    public static async Task Ensure()
    {
        ServerAnswer<MembershipEnsureDailyMailResponse> told = await BackendClient.Ask(
            FirebaseMembershipBackendClient.Instance.EnsureDailyMailAsync(CancellationToken.None)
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
