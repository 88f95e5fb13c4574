using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Keeps which lessons the player has finished. They are in his save at once. The server is told as soon as it can be
/// reached, if need be after a restart of the game.
/// </summary>
public sealed class LessonRecords(GameManager game)
{
    /// <summary>
    /// Keys of settings on this device: the lessons that the server hasn't heard of, the account that has had them,
    /// whether it knows the free box, and whether it was checked for <see cref="KnowKarmaFromBefore"/>.
    /// </summary>
    const string Untold = "tutorial_untold",
        Learner = "tutorial_untold_uid",
        BoxKnown = "tutorial_box_known_",
        KarmaSettled = "karma_tuto_grandfather_checked_v1_";
    const float ShortestWaitSeconds = 2,
        LongestWaitSeconds = 60;

    Routine? _telling;

    /// <summary>The lessons that the server hasn't heard of. Empty if another account has had them.</summary>
    static string[] Waiting
    {
        get
        {
            KeyValueStore store = Game.Of<KeyValueStore>();
            (string learner, string uid) = (store.GetText(Learner), AuthRuntimeContext.Uid);
            return learner.Length > 0 && uid.Length > 0 && learner != uid
                ? []
                : store.GetText(Untold).Split(' ', StringSplitOptions.RemoveEmptyEntries);
        }
    }

    /// <summary>Skips the first lessons, and brings the hero straight into the camp.</summary>
    public void Skip()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (save.CurrentStage != StageType.Tutorial)
            return;
        InAppReviewService.MarkTutorialSkipUsed();
        LeaveSchool();
        Game.Own<UntaughtPresses>().Expect();
        save.ResetRunProgress(saveNow: true, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        game.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true, onCampEntered: () =>
        {
            // Set before the next call saves, so that one save holds both lessons.
            save.Server.karmaTutorialDone = true;
            FinishFirst();
            Tell(TaughtLesson.Karma);
        });
    }

    /// <summary>Stops and hides everything that belongs to the first lessons.</summary>
    public void LeaveSchool()
    {
        FixedCanvasManager.Instance.HideTutorialSkip();
        TutorialManager lessons = TutorialManager.Instance;
        lessons.StopTutorialSequence();
        lessons.Rooms.Forget();
        lessons.HideMilestone();
        lessons.IsTutorialActive = false;
    }

    public void FinishFirst()
    {
        // This account is newer than the lesson on karma. So it isn't counted as taught later, even after a defeat.
        SettleKarma(AuthRuntimeContext.Uid);
        Finish(TaughtLesson.First);
        GuestLinkPromptController.TryShow(GuestLinkPromptTrigger.TutorialCompleted);
    }

    /// <summary>Call it after the first defeat, which is followed by a lesson on how to go on.</summary>
    public void BeginDeathLesson() => Finish(TaughtLesson.Defeat);

    /// <summary>Ends the lesson on how to go on after a defeat. The one on waking up in the camp comes next.</summary>
    public void FinishDeathLesson()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Server.campWakeUpTutorialDone = false;
        save.Server.deathTutorialStarted = false;
        save.Server.deathTutorialDone = true;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        Tell(TaughtLesson.Fallen);
    }

    /// <summary>Adds what the account has learnt on other devices.</summary>
    public void Take(SaveSnapshotTutorialFlags learnt)
    {
        foreach (TaughtLesson lesson in TaughtLesson.All)
            lesson.Flag(SaveLoadDataManager.Instance.Server) |= lesson.IsKnown(learnt);
    }

    public static int CountLearnt(ServerAuthorityData known) => TaughtLesson.All.Count(lesson => lesson.Flag(known));

    /// <summary>Tells the server of finished lessons that it doesn't know.</summary>
    /// <param name="known">The lessons that the server knows of; null for none.</param>
    public void TellMissing(SaveSnapshotTutorialFlags? known)
    {
        string[] missing =
        [
            .. TaughtLesson
                .All.Where(lesson =>
                    lesson.Flag(SaveLoadDataManager.Instance.Server) && (known is null || !lesson.IsKnown(known))
                )
                .Select(static lesson => lesson.Name),
        ];
        if (missing.Length == 0)
            return;
        Keep([.. Waiting.Union(missing)]);
        TellWaiting();
    }

    /// <summary>
    /// Counts the lesson on karma as taught for accounts that are older than this lesson. Each account is checked only
    /// once.
    /// </summary>
    /// <param name="isKnownToServer">Whether the server has told what the player has learnt.</param>
    public void KnowKarmaFromBefore(string owner, bool isKnownToServer)
    {
        ServerAuthorityData known = SaveLoadDataManager.Instance.Server;
        if (owner.Length == 0 || known.karmaTutorialDone || (!isKnownToServer && !known.tutorialDone))
            return;
        KeyValueStore store = Game.Of<KeyValueStore>();
        bool wasChecked = store.GetInt(KarmaSettled + owner) == 1 || store.GetInt(KarmaSettled) == 1;
        SettleKarma(owner);
        bool hasPlayedOn =
            known.deathTutorialDone
            || known.campWakeUpTutorialDone
            || known.heroPickUpTutorialDone
            || known.astraContentUnlockTutorialDone
            || known.highestNormalStageCleared >= 0;
        if (!wasChecked && known.tutorialDone && hasPlayedOn)
            Finish(TaughtLesson.Karma);
    }

    /// <summary>Counts all lessons as taught, for accounts that are older than the lessons.</summary>
    public void KnowAll()
    {
        foreach (TaughtLesson lesson in TaughtLesson.All)
            lesson.Flag(SaveLoadDataManager.Instance.Server) = true;
        Keep([.. Waiting.Union(TaughtLesson.All.Select(static lesson => lesson.Name))]);
    }

    /// <summary>
    /// Ends the lesson of the camp, when the hero leaves it. Unlike the others it only counts as taught once the server
    /// knows of it. Until then each time the hero leaves the camp is like the first.
    /// </summary>
    public void FinishCamp()
    {
        if (!SaveLoadDataManager.Instance.Server.campTutorialDone)
            Tell(TaughtLesson.Camp);
    }

    /// <summary>
    /// Whether the player was told of the free box and has tapped it. Without the server the box stays closed, and he
    /// is only reminded of it the next time.
    /// </summary>
    public bool KnowsBox
    {
        get
        {
            KeyValueStore store = Game.Of<KeyValueStore>();
            return store.GetInt(BoxKnown + AuthRuntimeContext.Uid) == 1 || store.GetInt(BoxKnown) == 1;
        }
    }

    public void KnowBox()
    {
        Game.Of<KeyValueStore>().SetInt(BoxKnown + AuthRuntimeContext.Uid, 1);
        Game.Of<KeyValueStore>().Flush();
    }

    /// <summary>Ends the lesson on shop, equipment and tasks.</summary>
    public void FinishWaking()
    {
        Game.Of<KeyValueStore>().DeleteAll(BoxKnown);
        Finish(TaughtLesson.Waking);
    }

    public void FinishHeroes() => Finish(TaughtLesson.Heroes);

    /// <summary>Tells the server of all lessons that it hasn't heard of.</summary>
    public void TellWaiting()
    {
        if (Waiting.Length > 0 && _telling is not { HasEnded: false })
            _telling = game.Run(Co_Tell());
    }

    internal void Finish(TaughtLesson lesson)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        ref bool isDone = ref lesson.Flag(save.Server);
        if (isDone)
            return;
        isDone = true;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        Tell(lesson);
    }

    void Tell(TaughtLesson lesson)
    {
        Keep([.. Waiting.Union([lesson.Name])]);
        TellWaiting();
    }

    static IEnumerator Co_Tell()
    {
        float wait = ShortestWaitSeconds;
        // A newer version may have left the name of a lesson that this one doesn't know.
        while (TaughtLesson.All.FirstOrDefault(static one => Waiting.Contains(one.Name)) is { } lesson)
        {
            // The player may have no account yet.
            while (!AuthManager.Instance.IsServerSessionReady)
                yield return Wait.RealSeconds(ShortestWaitSeconds);
            Task<TutorialSetDoneResponse> told = lesson.Tell(BackendClients.Save);
            yield return Wait.Ended(told);
            if (told is { IsCompletedSuccessfully: true, Result: { ok: true } answer })
            {
                Keep([.. Waiting.Except([lesson.Name])]);
                Follow(lesson, answer);
                continue;
            }
            Log.Warning(
                $"[tutorial] the server hasn't heard of a lesson yet ({lesson.Name}): "
                    + $"{told.Exception?.GetBaseException().Message ?? "it refuses"}"
            );
            yield return Wait.RealSeconds(wait);
            wait = Math.Min(2 * wait, LongestWaitSeconds);
        }
    }

    /// <summary>Does what had to wait until the server knows of this lesson.</summary>
    static void Follow(TaughtLesson lesson, TutorialSetDoneResponse answer)
    {
        if (lesson == TaughtLesson.Camp)
            KnowCamp();
        else if (lesson == TaughtLesson.Waking)
            LessonLetter.Expect();
        else if (lesson == TaughtLesson.First)
        {
            if (answer.changed)
                AnalyticsEventManager.Instance.LogTutorialFullComplete(
                    "game_manager_set_tutorial_done",
                    serverChanged: true
                );
            EventManager.Instance.OnTutorialClearedReported?.Invoke();
        }
    }

    static void KnowCamp()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Server.campTutorialDone = true;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        TutorialManager.Instance.RefreshTutorialSteps();
    }

    /// <summary>Notes that an account was checked for <see cref="KnowKarmaFromBefore"/>.</summary>
    /// <param name="owner">Empty for a player without an account. The note then counts for his first one.</param>
    static void SettleKarma(string owner)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetInt(KarmaSettled, 0);
        store.SetInt(KarmaSettled + owner, 1);
        store.Flush();
    }

    static void Keep(string[] lessons)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetText(Untold, string.Join(' ', lessons));
        store.SetText(Learner, AuthRuntimeContext.Uid);
        store.Flush();
    }
}
