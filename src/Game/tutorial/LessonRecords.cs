using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>What the player has been taught, in his save at once and on the server as soon as it answers.</summary>
public sealed class LessonRecords(GameManager game)
{
    /// <summary>Who knows the first lessons already goes straight into the camp.</summary>
    public void Skip()
    {
        if (SaveLoadDataManager.Instance is not { CurrentStage: StageType.Tutorial } save) return;
        if (TutorialManager.Instance is { } lessons) lessons.IsTutorialActive = false;
        save.ResetRunProgress(saveNow: true, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
        game.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true, onCampEntered: () =>
        {
            save.Server.tutorialDone = save.Server.karmaTutorialDone = true;
            save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
            game.Run(Co_TellSkipped());
        });
    }

    /// <summary>The hero has fallen for the first time, and what follows teaches him how to go on.</summary>
    public void BeginDeathLesson()
    {
        if (SaveLoadDataManager.Instance is not { Server.deathTutorialStarted: false } save) return;
        save.Server.deathTutorialStarted = true;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        game.Run(Co_Tell(BackendClients.Save.SetDeathTutorialStartedAsync, "the lesson of the first defeat"));
    }

    static IEnumerator Co_TellSkipped()
    {
        yield return Co_Tell(BackendClients.Save.SetTutorialDoneAsync, "the first lessons");
        yield return Co_Tell(BackendClients.Save.SetKarmaTutorialDoneAsync, "the lesson of karma");
    }

    /// <summary>Once. The save knows it in any case.</summary>
    static IEnumerator Co_Tell(Func<CancellationToken, Task<TutorialSetDoneResponse>> tell, string lesson)
    {
        Task<TutorialSetDoneResponse> told = tell(CancellationToken.None);
        while (!told.IsCompleted) yield return null;
        if (told is { IsCompletedSuccessfully: true, Result: { ok: true } answer }) BackendEtagCache.UpdateLocal(answer.etag);
        else Log.Warning($"[tutorial] the server hasn't heard of {lesson}: {told.Exception?.GetBaseException().Message}");
    }
}
