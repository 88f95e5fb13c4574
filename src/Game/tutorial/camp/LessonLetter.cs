using System.Collections;
using Engine;

/// <summary>
/// The present for whoever has learnt it all lies in the mailbox. If it doesn't come by itself, the game asks for it.
/// </summary>
static class LessonLetter
{
    const string Id = "pm_tutorial_clear_bundle_v2";
    const int MostReads = 4;
    const float PauseSeconds = 0.75f;

    /// <summary>Once the server has heard of the lesson.</summary>
    public static void Expect() => GameManager.Instance.Run(Co_Look());

    static IEnumerator Co_Look()
    {
        for (int read = 1; read <= MostReads; read++)
        {
            Task<List<MailService.MailItem>> inbox = MailService.GetInboxAsync(forceRefresh: read > 1);
            while (!inbox.IsCompleted)
                yield return null;
            if (!inbox.IsCompletedSuccessfully)
                yield break;
            if (inbox.Result.Exists(static letter => letter.id == Id))
            {
                FixedCanvasManager.InstanceOrNone?.RequestPostRedDotRefresh();
                yield break;
            }
            yield return Wait.RealSeconds(PauseSeconds);
        }
        Task<string> asked = MailService.SendTutorialClearRewardMailAsync();
        while (!asked.IsCompleted)
            yield return null;
        if (asked is not { IsCompletedSuccessfully: true, Result.Length: > 0 })
            Log.Warning("[tutorial] the present for the lessons didn't come");
        FixedCanvasManager.InstanceOrNone?.RequestPostRedDotRefresh();
    }
}
