using System.Collections;
using Engine;
using OutGame.Analytics;

/// <summary>
/// Asks each player once what he thinks of the game, at the gate of the camp: after his lessons, or after his first
/// stage when he has skipped them. The gate opens in any case. Where there is no store to ask in, it opens in the same
/// step, and nothing is noted.
/// </summary>
public static class InAppReviewService
{
    /// <summary>Counted from 1, as players see it.</summary>
    const int MinDisplayChapterForLegacyPrompt = 2;

    const float ReviewFlowTimeoutSeconds = 12;

    static IStoreReview? Store => Game.Find<IStoreReview>();
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>The player enters the dungeon for the first time after his lessons.</summary>
    public static bool ShouldPromptAfterCampTutorialComplete() =>
        MayAsk
        && !WasTutorialSkipped(Save.Local)
        && Save
            is {
                CurrentGameMode: GameModeType.Normal,
                IsCampTutorialDone: false,
                Local.campBonfireInteractCompleted: true
            };

    /// <summary>The player has skipped his lessons, and cleared his first stage all the same.</summary>
    public static bool ShouldPromptBeforeNormalRunEntryForTutorialSkip() =>
        MayAsk
        && WasTutorialSkipped(Save.Local)
        && Save is { CurrentGameMode: GameModeType.Normal, IsCampTutorialDone: true }
        && StageManager.Instance.GetUpcomingRunStartGlobalIndex() + 1 >= MinDisplayChapterForLegacyPrompt;

    public static void MarkTutorialSkipUsed()
    {
        if (WasTutorialSkipped(Save.Local))
            return;
        Save.Local.inAppReviewTutorialSkipUsed = true;
        Save.Local.inAppReviewTutorialSkipUsedUid = Save.Identity.Owner;
        Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }

    public static IEnumerator CoRequestReviewThenContinue(Action? onComplete) =>
        Co_Ask(ShouldPromptAfterCampTutorialComplete, onComplete);

    public static IEnumerator CoRequestReviewBeforeNormalRunEntryThenContinue(Action? onComplete) =>
        Co_Ask(ShouldPromptBeforeNormalRunEntryForTutorialSkip, onComplete);

    /// <summary>
    /// The store is asked only once after each start of the game. Otherwise a store that doesn't answer would hold the
    /// player up at every gate.
    /// </summary>
    static bool MayAsk =>
        Store is not null
        && !AnalyticsJournal.Instance.WasReviewTried
        && !(Save.Local.inAppReviewPromptShown && Save.Local.inAppReviewPromptShownUid == Save.Identity.Owner);

    /// <summary>Older saves don't say which account has skipped the lessons, so theirs counts for all.</summary>
    static bool WasTutorialSkipped(LocalData local) =>
        local.inAppReviewTutorialSkipUsed
        && (
            local.inAppReviewTutorialSkipUsedUid.Length == 0
            || local.inAppReviewTutorialSkipUsedUid == Save.Identity.Owner
        );

    static IEnumerator Co_Ask(Func<bool> shouldPrompt, Action? onComplete)
    {
        if (shouldPrompt())
        {
            IStoreReview store = Store!; // Without one nobody is asked.
            AnalyticsJournal.Instance.WasReviewTried = true;
            Log.Info("[InAppReviewService] review flow begin.");
            Task<object>? request = null;
            yield return Co_WaitFor("RequestReviewFlow", () => request = store.RequestReviewFlow());
            Task? launch = null;
            if (request is { IsCompletedSuccessfully: true })
                yield return Co_WaitFor("LaunchReviewFlow", () => launch = store.LaunchReviewFlow(request.Result));
            if (launch is { IsCompletedSuccessfully: true })
                MarkPromptShown();
        }
        onComplete?.Invoke();
    }

    /// <summary>In real time, since the game stands still meanwhile.</summary>
    static IEnumerator Co_WaitFor(string label, Func<Task> begin)
    {
        Task? work = null;
        try
        {
            work = begin();
        }
        catch (Exception problem)
        {
            Log.Warning($"[InAppReviewService] {label} threw: {problem.GetType().Name}: {problem.Message}");
        }
        if (work is null)
            yield break;
        yield return Wait.Ended(work, ReviewFlowTimeoutSeconds);
        if (!work.IsCompleted)
            Log.Warning(
                $"[InAppReviewService] {label} timed out after {ReviewFlowTimeoutSeconds:F0}s — skipping review, "
                    + "continuing camp entry."
            );
        else if (!work.IsCompletedSuccessfully)
            Log.Warning(
                $"[InAppReviewService] {label} failed: {work.Exception?.InnerException?.Message ?? "canceled"}"
            );
    }

    static void MarkPromptShown()
    {
        Save.Local.inAppReviewPromptShown = true;
        Save.Local.inAppReviewPromptShownUid = Save.Identity.Owner;
        Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }
}
