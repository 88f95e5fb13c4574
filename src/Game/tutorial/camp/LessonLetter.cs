using System.Collections;
using Engine;

/// <summary>
/// After its last lesson an account gets a letter with a present. This waits for the letter, and asks the server for it
/// if it doesn't come by itself.
/// </summary>
static class LessonLetter
{
    const int MostReads = 4;
    const float PauseSeconds = 0.75f;

    /// <summary>Call it once the server has heard of the lesson.</summary>
    public static void Expect() => GameManager.Instance.Run(Co_Look());

    static IEnumerator Co_Look()
    {
        for (int read = 1; read <= MostReads; read++)
        {
            Task<List<MailService.MailItem>> inbox = MailService.GetInboxAsync(forceRefresh: read > 1);
            yield return Wait.Ended(inbox);
            if (
                inbox.IsCompletedSuccessfully
                && inbox.Result.Exists(static letter => letter.id == EarnedMail.LessonsLetter)
            )
            {
                FixedCanvasManager.InstanceOrNone?.RequestPostRedDotRefresh();
                yield break;
            }
            yield return Wait.RealSeconds(PauseSeconds);
        }
        Task<string> asked = MailService.SendTutorialClearRewardMailAsync();
        yield return Wait.Ended(asked);
        if (asked is not { IsCompletedSuccessfully: true, Result.Length: > 0 })
            Log.Warning("[tutorial] the present for the lessons didn't come");
        FixedCanvasManager.InstanceOrNone?.RequestPostRedDotRefresh();
    }
}
