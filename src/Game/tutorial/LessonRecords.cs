using System.Collections;
using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>What the player has been taught, in his save at once and on the server as soon as it answers, also after a restart.</summary>
public sealed class LessonRecords(GameManager game)
{
    const string Untold = "tutorial_untold", Learner = "tutorial_untold_uid", First = "first", Karma = "karma", Defeat = "defeat", Fallen = "fallen", Camp = "camp", Waking = "waking", Heroes = "heroes", Astra = "astra";
    const float ShortestWaitSeconds = 2, LongestWaitSeconds = 60;

    Routine? _telling;

    delegate ref bool Flag(ServerAuthorityData known);

    /// <summary>What another account has learnt on this device says nothing of this one.</summary>
    static string[] Waiting => Game.Of<KeyValueStore>() is var store && store.GetText(Learner) is { Length: > 0 } learner && Uid is { Length: > 0 } && learner != Uid ? []
        : store.GetText(Untold).Split(' ', StringSplitOptions.RemoveEmptyEntries);

    static string Uid => AuthRuntimeContext.Instance.FirebaseUid ?? "";

    /// <summary>Who knows the first lessons already goes straight into the camp.</summary>
    public void Skip()
    {
        if (SaveLoadDataManager.Instance is not { CurrentStage: StageType.Tutorial } save) return;
        InAppReviewService.MarkTutorialSkipUsed();
        LeaveSchool();
        Game.Own<UntaughtPresses>().Expect();
        save.ResetRunProgress(saveNow: true, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        game.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true, onCampEntered: () =>
        {
            save.Server.karmaTutorialDone = true;
            FinishFirst();
            Tell(Karma);
        });
    }

    /// <summary>What is built from now on is not for learning.</summary>
    public void LeaveSchool()
    {
        FixedCanvasManager.InstanceOrNone?.HideTutorialSkip();
        if (TutorialManager.Instance is not { } lessons) return;
        lessons.StopTutorialSequence();
        lessons.Rooms.Forget();
        lessons.HideMilestone();
        lessons.IsTutorialActive = false;
    }

    public void FinishFirst()
    {
        Finish(First, static known => ref known.tutorialDone);
        GuestLinkPromptController.TryShow(GuestLinkPromptTrigger.TutorialCompleted);
    }

    /// <summary>The hero has fallen for the first time, and what follows teaches him how to go on.</summary>
    public void BeginDeathLesson() => Finish(Defeat, static known => ref known.deathTutorialStarted);

    /// <summary>Which cards karma offers, and what they cost.</summary>
    public void FinishKarma() => Finish(Karma, static known => ref known.karmaTutorialDone);

    /// <summary>He knows how to go on after a defeat. How he wakes up in the camp comes next.</summary>
    public void FinishDeathLesson()
    {
        if (SaveLoadDataManager.Instance is not { } save) return;
        (save.Server.campWakeUpTutorialDone, save.Server.deathTutorialStarted, save.Server.deathTutorialDone) = (false, false, true);
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        Tell(Fallen);
    }

    /// <summary>On another device. What was learnt here stays learnt.</summary>
    public void Take(SaveSnapshotTutorialFlags learnt)
    {
        if (SaveLoadDataManager.Instance is not { Server: var known }) return;
        known.tutorialDone |= learnt.dungeonTutorialDone;
        known.campTutorialDone |= learnt.campTutorialDone;
        known.deathTutorialStarted |= learnt.deathTutorialStarted;
        known.deathTutorialDone |= learnt.deathTutorialDone;
        known.campWakeUpTutorialDone |= learnt.campWakeUpTutorialDone;
        known.heroPickUpTutorialDone |= learnt.heroPickUpTutorialDone;
        known.astraContentUnlockTutorialDone |= learnt.astraContentUnlockTutorialDone;
        known.karmaTutorialDone |= learnt.karmaTutorialDone;
    }

    /// <summary>What was learnt here, and the server has never heard of or lost.</summary>
    /// <param name="known">Null when it knows of none.</param>
    public void TellMissing(SaveSnapshotTutorialFlags? known)
    {
        if (SaveLoadDataManager.Instance is not { Server: var here }) return;
        string[] missing = [.. Missing()];
        if (missing.Length == 0) return;
        Keep([.. Waiting.Union(missing)]);
        TellWaiting();

        IEnumerable<string> Missing()
        {
            if (here.tutorialDone && known is not { dungeonTutorialDone: true }) yield return First;
            if (here.campTutorialDone && known is not { campTutorialDone: true }) yield return Camp;
            if (here.deathTutorialStarted && known is not { deathTutorialStarted: true }) yield return Defeat;
            if (here.deathTutorialDone && known is not { deathTutorialDone: true }) yield return Fallen;
            if (here.campWakeUpTutorialDone && known is not { campWakeUpTutorialDone: true }) yield return Waking;
            if (here.heroPickUpTutorialDone && known is not { heroPickUpTutorialDone: true }) yield return Heroes;
            if (here.astraContentUnlockTutorialDone && known is not { astraContentUnlockTutorialDone: true }) yield return Astra;
            if (here.karmaTutorialDone && known is not { karmaTutorialDone: true }) yield return Karma;
        }
    }

    /// <summary>Who has played before karma was taught isn't taught it any more. This is looked at once for each account.</summary>
    /// <param name="isKnownToServer">It has told what he has learnt.</param>
    public void KnowKarmaFromBefore(string owner, bool isKnownToServer)
    {
        if (SaveLoadDataManager.Instance is not { Server: var known } || owner.Length == 0 || known.karmaTutorialDone || !isKnownToServer && !known.tutorialDone) return;
        KeyValueStore store = Game.Of<KeyValueStore>();
        string looked = "karma_tuto_grandfather_checked_v1_" + owner;
        if (store.GetInt(looked) == 1) return;
        store.SetInt(looked, 1);
        store.Flush();
        if (known is { tutorialDone: true } and ({ deathTutorialDone: true } or { campWakeUpTutorialDone: true } or { heroPickUpTutorialDone: true } or { astraContentUnlockTutorialDone: true } or { highestNormalStageCleared: >= 0 })) FinishKarma();
    }

    /// <summary>For somebody who has played before there were lessons.</summary>
    public void KnowAll()
    {
        if (SaveLoadDataManager.Instance is not { } save) return;
        ServerAuthorityData known = save.Server;
        known.tutorialDone = known.campTutorialDone = known.deathTutorialStarted = known.deathTutorialDone = true;
        known.campWakeUpTutorialDone = known.heroPickUpTutorialDone = known.astraContentUnlockTutorialDone = known.karmaTutorialDone = true;
        Keep([.. Waiting.Union([First, Camp, Defeat, Fallen, Waking, Heroes, Astra, Karma])]);
    }

    /// <summary>He has left the camp by himself. Only this one counts when the server knows it: until then each way out is the first.</summary>
    public void FinishCamp()
    {
        if (SaveLoadDataManager.Instance is { Server.campTutorialDone: false }) Tell(Camp);
    }

    /// <summary>He knows shop, equipment and tasks.</summary>
    public void FinishWaking() => Finish(Waking, static known => ref known.campWakeUpTutorialDone);

    public void FinishHeroes() => Finish(Heroes, static known => ref known.heroPickUpTutorialDone);
    public void FinishSeeds() => Finish(Astra, static known => ref known.astraContentUnlockTutorialDone);

    /// <summary>What the server hasn't heard of yet.</summary>
    public void TellWaiting()
    {
        if (Waiting.Length > 0 && _telling is not { HasEnded: false }) _telling = game.Run(Co_Tell());
    }

    void Finish(string lesson, Flag flag)
    {
        if (SaveLoadDataManager.Instance is not { } save) return;
        ref bool isDone = ref flag(save.Server);
        if (isDone) return;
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
            while (AuthManager.InstanceOrNone is not { IsServerSessionReady: true }) yield return Wait.RealSeconds(ShortestWaitSeconds);
            Task<TutorialSetDoneResponse> told = Ask(lesson);
            string asked = Uid;
            while (!told.IsCompleted) yield return null;
            if (asked != Uid) continue;
            if (told is { IsCompletedSuccessfully: true, Result: { ok: true } answer })
            {
                BackendEtagCache.UpdateLocal(answer.etag);
                Keep([.. Waiting.Except([lesson])]);
                if (lesson == Camp) KnowCamp();
                if (lesson == Waking) LessonLetter.Expect();
                if (lesson == First && answer.changed) AnalyticsEventManager.InstanceOrNone?.LogTutorialFullComplete("game_manager_set_tutorial_done", serverChanged: true);
                if (lesson == First && EventManager.TryGetInstance(out EventManager? events)) events.OnTutorialClearedReported?.Invoke();
                continue;
            }
            Log.Warning($"[tutorial] the server hasn't heard of a lesson yet ({lesson}): {told.Exception?.GetBaseException().Message}");
            yield return Wait.RealSeconds(wait);
            wait = Math.Min(2 * wait, LongestWaitSeconds);
        }
    }

    static void KnowCamp()
    {
        if (SaveLoadDataManager.Instance is not { } save) return;
        save.Server.campTutorialDone = true;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        TutorialManager.InstanceOrNone?.RefreshTutorialSteps();
    }

    static Task<TutorialSetDoneResponse> Ask(string lesson) => lesson switch
    {
        First => BackendClients.Save.SetTutorialDoneAsync(CancellationToken.None),
        Karma => BackendClients.Save.SetKarmaTutorialDoneAsync(CancellationToken.None),
        Camp => BackendClients.Save.SetCampTutorialDoneAsync(CancellationToken.None),
        Fallen => BackendClients.Save.SetDeathTutorialDoneAsync(CancellationToken.None),
        Waking => BackendClients.Save.SetCampWakeUpTutorialDoneAsync(CancellationToken.None),
        Heroes => BackendClients.Save.SetHeroPickUpTutorialDoneAsync(CancellationToken.None),
        Astra => BackendClients.Save.SetAstraContentUnlockTutorialDoneAsync(CancellationToken.None),
        _ => BackendClients.Save.SetDeathTutorialStartedAsync(CancellationToken.None),
    };

    static void Keep(string[] lessons)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        store.SetText(Untold, string.Join(' ', lessons));
        store.SetText(Learner, Uid);
        store.Flush();
    }
}
