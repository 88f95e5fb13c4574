using Engine;
using OutGame.Backend;

namespace OutGame.IAP;

/// <summary>Members get a letter each day.</summary>
public static class MembershipLetters
{
    /// <summary>Those of today are in the mailbox afterwards, if the server could be asked.</summary>
    public static async Task Ensure()
    {
        try
        {
            MembershipEnsureDailyMailResponse answer = await FirebaseMembershipBackendClient.Instance.EnsureDailyMailAsync(CancellationToken.None);
            List<string> letters = answer.addedMailIds.Count > 0 ? answer.addedMailIds : answer.createdMailIds;
            if (letters.Count == 0) return;
            MailService.OnMailWriteSignal(letters, mailboxChanged: true);
            FixedCanvasManager.InstanceOrNone?.RequestPostRedDotRefresh();
        }
        catch (Exception problem) when (problem is BackendApiException or BackendCallException) { Log.Warning($"[store] the letters for members may be late: {problem.GetType().Name}"); }
    }
}
