using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Sets how many stages of the first chapter are cleared, also to fewer than before. The server changes it first. Then
/// the save takes over its answer, and the camp begins anew.
/// </summary>
public sealed class CampaignCheat
{
    const string NoDeveloper = "PERMISSION_DENIED";
    const int MostStages = 50;

    /// <summary>Shared by all pages, so that only one change is asked for at a time.</summary>
    public static CampaignCheat Instance => Game.Own<CampaignCheat>();

    public bool IsUnderWay { get; private set; }

    /// <summary>The last stage that can be chosen; the first one is 1.</summary>
    public static int GetNormalProgressCheatCap()
    {
        int stages = StageManager.Instance.GetNormalStageCount();
        return stages > 0 ? Math.Min(stages, MostStages) : MostStages;
    }

    /// <param name="displayStageMax">The last stage that counts as won; the first one is 1.</param>
    public async Task ApplyNormalModeProgressThroughStageCheat(int displayStageMax)
    {
        if (IsUnderWay)
            return;
        int last = Math.Clamp(displayStageMax, 1, GetNormalProgressCheatCap()) - 1;
        if (!ReleaseChannelGate.AllowCheatMenu())
        {
            Tell("cheat.progress.no_developer");
            return;
        }
        IsUnderWay = true;
        Tell("cheat.progress.asked", last + 1);
        ServerAnswer<MergeHighestNormalStageClearedResponse> answer;
        try
        {
            answer = await BackendClient.Ask(
                BackendClients.Save.SetHighestNormalStageClearedForDevCheatAsync(last, CancellationToken.None)
            );
        }
        finally
        {
            IsUnderWay = false;
        }
        if (answer.Granted is { campaignProgress: not null } granted && granted.highestNormalStageCleared >= last)
        {
            CampaignProgressService.Take(granted.campaignProgress, answer.Asked);
            Take(SaveLoadDataManager.Instance, granted);
        }
        else
            Tell(
                answer.IsUnanswered ? "cheat.progress.unanswered"
                : answer.Refused == NoDeveloper ? "cheat.progress.no_developer"
                : "cheat.progress.refused"
            );
    }

    static void Take(SaveLoadDataManager save, MergeHighestNormalStageClearedResponse answer)
    {
        CampaignProgressService.ApplyConfirmedHighestNormalStageCleared(answer.highestNormalStageCleared);
        save.Progress.completedStageIndices = [.. Enumerable.Range(0, answer.highestNormalStageCleared + 1)];
        save.Progress.gameMode = GameModeType.Normal;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
        AchievementManager.Instance.RefreshFromSaveCache(emitEvents: true);
        KnowWhatCameBefore(save);
        LocalUnlocks.RefreshEventModes();
        CheatManager.Instance.SetActivePanel(CheatPanelKind.None);
        GameManager.Instance.Jumps.ToFreshCamp();
        Tell("cheat.progress.done", answer.highestNormalStageCleared + 1);
    }

    /// <summary>Marks all lessons and novelties as seen, as they would be after playing that far.</summary>
    static void KnowWhatCameBefore(SaveLoadDataManager save)
    {
        GameManager game = GameManager.Instance;
        game.LessonRecords.FinishAll();
        save.FirstCamp.OpenDailyGifts(isSaved: true);
        game.Arrival.Introductions.KnowAll();
    }

    static void Tell(string text, params object?[] values) =>
        CheatManager.SetMetaCheatStatus(Game.Of<Texts>().Format(text, values));
}
