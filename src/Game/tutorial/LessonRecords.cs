using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Keeps which lessons the player has ended: in his save at once, and on the server as soon as it answers, also after a
/// restart.
/// </summary>
public sealed class LessonRecords(GameManager game)
{
    const string Untold = "tutorial_untold",
        Learner = "tutorial_untold_uid",
        BoxKnown = "tutorial_box_known_",
        KarmaSettled = "karma_tuto_grandfather_checked_v1_";
    const string First = "first",
        Karma = "karma",
        Defeat = "defeat",
        Fallen = "fallen",
        Camp = "camp",
        Waking = "waking",
        Heroes = "heroes",
        Astra = "astra";
    const float ShortestWaitSeconds = 2,
        LongestWaitSeconds = 60;

    /// <summary>
    /// All lessons, each with its flags in the save and in the server's answer, and the call that tells it.
    /// </summary>
    static readonly IReadOnlyList<Lesson> _all =
    [
        new(
            First,
            static known => ref known.tutorialDone,
            static told => told.dungeonTutorialDone,
            static server => server.SetTutorialDoneAsync(CancellationToken.None)
        ),
        new(
            Camp,
            static known => ref known.campTutorialDone,
            static told => told.campTutorialDone,
            static server => server.SetCampTutorialDoneAsync(CancellationToken.None)
        ),
        new(
            Defeat,
            static known => ref known.deathTutorialStarted,
            static told => told.deathTutorialStarted,
            static server => server.SetDeathTutorialStartedAsync(CancellationToken.None)
        ),
        new(
            Fallen,
            static known => ref known.deathTutorialDone,
            static told => told.deathTutorialDone,
            static server => server.SetDeathTutorialDoneAsync(CancellationToken.None)
        ),
        new(
            Waking,
            static known => ref known.campWakeUpTutorialDone,
            static told => told.campWakeUpTutorialDone,
            static server => server.SetCampWakeUpTutorialDoneAsync(CancellationToken.None)
        ),
        new(
            Heroes,
            static known => ref known.heroPickUpTutorialDone,
            static told => told.heroPickUpTutorialDone,
            static server => server.SetHeroPickUpTutorialDoneAsync(CancellationToken.None)
        ),
        new(
            Astra,
            static known => ref known.astraContentUnlockTutorialDone,
            static told => told.astraContentUnlockTutorialDone,
            static server => server.SetAstraContentUnlockTutorialDoneAsync(CancellationToken.None)
        ),
        new(
            Karma,
            static known => ref known.karmaTutorialDone,
            static told => told.karmaTutorialDone,
            static server => server.SetKarmaTutorialDoneAsync(CancellationToken.None)
        ),
    ];

    Routine? _telling;

    /// <summary>The lessons that the server hasn't heard of; none when they are those of another account.</summary>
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

    /// <summary>Leaves out the first lessons, and brings the hero straight into the camp.</summary>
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
            // Set first, so that one save holds both lessons.
            save.Server.karmaTutorialDone = true;
            FinishFirst();
            Tell(Karma);
        });
    }

    /// <summary>Ends whatever the first lessons still do or show.</summary>
    public void LeaveSchool()
    {
        FixedCanvasManager.InstanceOrNone?.HideTutorialSkip();
        TutorialManager lessons = TutorialManager.Instance;
        lessons.StopTutorialSequence();
        lessons.Rooms.Forget();
        lessons.HideMilestone();
        lessons.IsTutorialActive = false;
    }

    public void FinishFirst()
    {
        // A new player who has missed the lesson on karma gets it in his first run, also after a defeat.
        SettleKarma(AuthRuntimeContext.Uid);
        Finish(First);
        GuestLinkPromptController.TryShow(GuestLinkPromptTrigger.TutorialCompleted);
    }

    /// <summary>Call it when the hero has fallen for the first time: a lesson follows on how to go on.</summary>
    public void BeginDeathLesson() => Finish(Defeat);

    /// <summary>Ends the lesson on the cards that karma offers, and on what they cost.</summary>
    public void FinishKarma() => Finish(Karma);

    /// <summary>Ends the lesson on how to go on after a defeat. The one on waking up in the camp comes next.</summary>
    public void FinishDeathLesson()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Server.campWakeUpTutorialDone = false;
        save.Server.deathTutorialStarted = false;
        save.Server.deathTutorialDone = true;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        Tell(Fallen);
    }

    /// <summary>Adds what the account has learnt on other devices.</summary>
    public void Take(SaveSnapshotTutorialFlags learnt)
    {
        foreach (Lesson lesson in _all)
            lesson.Flag(SaveLoadDataManager.Instance.Server) |= lesson.IsKnown(learnt);
    }

    public static int CountLearnt(ServerAuthorityData known) => _all.Count(lesson => lesson.Flag(known));

    /// <summary>Tells the server of lessons that it has never heard of, or has lost.</summary>
    /// <param name="known">The lessons that the server knows of; null for none.</param>
    public void TellMissing(SaveSnapshotTutorialFlags? known)
    {
        string[] missing =
        [
            .. _all.Where(lesson =>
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
    /// Counts karma as taught for players who have played before there was a lesson on it. Each account is looked at
    /// only once.
    /// </summary>
    /// <param name="isKnownToServer">Whether the server has told what the player has learnt.</param>
    public void KnowKarmaFromBefore(string owner, bool isKnownToServer)
    {
        ServerAuthorityData known = SaveLoadDataManager.Instance.Server;
        if (owner.Length == 0 || known.karmaTutorialDone || (!isKnownToServer && !known.tutorialDone))
            return;
        KeyValueStore store = Game.Of<KeyValueStore>();
        bool isSettled = store.GetInt(KarmaSettled + owner) == 1 || store.GetInt(KarmaSettled) == 1;
        SettleKarma(owner);
        if (isSettled)
            return;
        if (
            known.tutorialDone
            && (
                known.deathTutorialDone
                || known.campWakeUpTutorialDone
                || known.heroPickUpTutorialDone
                || known.astraContentUnlockTutorialDone
                || known.highestNormalStageCleared >= 0
            )
        )
            FinishKarma();
    }

    /// <summary>Counts all lessons as taught, for somebody who has played before there were any.</summary>
    public void KnowAll()
    {
        foreach (Lesson lesson in _all)
            lesson.Flag(SaveLoadDataManager.Instance.Server) = true;
        Keep([.. Waiting.Union(_all.Select(static lesson => lesson.Name))]);
    }

    /// <summary>
    /// Ends the lesson of the camp, when the hero leaves it. This one alone counts only once the server knows it: until
    /// then each way out is the first one.
    /// </summary>
    public void FinishCamp()
    {
        if (!SaveLoadDataManager.Instance.Server.campTutorialDone)
            Tell(Camp);
    }

    /// <summary>
    /// The player was told of the free box and has touched it. Offline the box stays closed, and he comes back to it.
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
        Finish(Waking);
    }

    public void FinishHeroes() => Finish(Heroes);

    public void FinishSeeds() => Finish(Astra);

    /// <summary>Tells the server of all lessons that it hasn't heard of.</summary>
    public void TellWaiting()
    {
        if (Waiting.Length > 0 && _telling is not { HasEnded: false })
            _telling = game.Run(Co_Tell());
    }

    void Finish(string lesson)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        ref bool isDone = ref Of(lesson).Flag(save.Server);
        if (isDone)
            return;
        isDone = true;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        Tell(lesson);
    }

    void Tell(string lesson)
    {
        Keep([.. Waiting.Union([lesson])]);
        TellWaiting();
    }

    static IEnumerator Co_Tell()
    {
        float wait = ShortestWaitSeconds;
        while (Waiting is [var lesson, ..])
        {
            // The player may have no account yet.
            while (!AuthManager.Instance.IsServerSessionReady)
                yield return Wait.RealSeconds(ShortestWaitSeconds);
            Task<TutorialSetDoneResponse> told = Of(lesson).Tell(BackendClients.Save);
            yield return Wait.Ended(told);
            if (told is { IsCompletedSuccessfully: true, Result: { ok: true } answer })
            {
                Keep([.. Waiting.Except([lesson])]);
                Follow(lesson, answer);
                continue;
            }
            Log.Warning(
                $"[tutorial] the server hasn't heard of a lesson yet ({lesson}): "
                    + $"{told.Exception?.GetBaseException().Message ?? "it refuses"}"
            );
            yield return Wait.RealSeconds(wait);
            wait = Math.Min(2 * wait, LongestWaitSeconds);
        }
    }

    /// <summary>Does what waits until the server knows of that lesson.</summary>
    static void Follow(string lesson, TutorialSetDoneResponse answer)
    {
        switch (lesson)
        {
            case Camp:
                KnowCamp();
                break;
            case Waking:
                LessonLetter.Expect();
                break;
            case First:
                if (answer.changed)
                    AnalyticsEventManager.Instance.LogTutorialFullComplete(
                        "game_manager_set_tutorial_done",
                        serverChanged: true
                    );
                EventManager.Instance.OnTutorialClearedReported?.Invoke();
                break;
        }
    }

    static void KnowCamp()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.Server.campTutorialDone = true;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        TutorialManager.Instance.RefreshTutorialSteps();
    }

    static Lesson Of(string name) => _all.First(lesson => lesson.Name == name);

    /// <param name="owner">Empty for somebody who has no account yet: his first one takes it over.</param>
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

    delegate ref bool Flag(ServerAuthorityData known);

    sealed record Lesson(
        string Name,
        Flag Flag,
        Func<SaveSnapshotTutorialFlags, bool> IsKnown,
        Func<ISaveBackendClient, Task<TutorialSetDoneResponse>> Tell
    );
}
