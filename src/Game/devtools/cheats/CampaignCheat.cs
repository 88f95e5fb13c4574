using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Lets the first chapter stand wherever a developer wants it, also further back. The server goes first; then the save
/// follows its word, and the camp begins anew.
/// </summary>
public sealed class CampaignCheat
{
    const string NoDeveloper = "PERMISSION_DENIED";
    const int MostStages = 50;

    /// <summary>For all pages, so that they ask for one change at a time.</summary>
    public static CampaignCheat Instance => Game.Own<CampaignCheat>();

    public bool IsUnderWay { get; private set; }

    /// <summary>The last stage that can be chosen, from 1 on.</summary>
    public static int GetNormalProgressCheatCap()
    {
        int stages = StageManager.Instance.GetNormalStageCount();
        return stages > 0 ? Math.Min(stages, MostStages) : MostStages;
    }

    /// <param name="displayStageMax">The last stage that counts as won, from 1 on.</param>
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
            Take(SaveLoadDataManager.Instance, granted);
        else
            Tell(
                answer.IsUnanswered ? "cheat.progress.unanswered"
                : answer.Refused == NoDeveloper ? "cheat.progress.no_developer"
                : "cheat.progress.refused"
            );
    }

    static void Take(SaveLoadDataManager save, MergeHighestNormalStageClearedResponse answer)
    {
        CampaignProgressService.ApplyAuthoritativeProgress(answer.campaignProgress, saveImmediately: false);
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

    /// <summary>Marks the lessons and novelties as seen that lie before the chosen stage.</summary>
    static void KnowWhatCameBefore(SaveLoadDataManager save)
    {
        GameManager game = GameManager.Instance;
        game.LessonRecords.KnowAll();
        game.LessonRecords.TellWaiting();
        save.FirstCamp.OpenDailyGifts(isSaved: true);
        game.Arrival.Introductions.KnowAll();
    }

    static void Tell(string text, params object?[] values) =>
        CheatManager.SetMetaCheatStatus(Game.Of<Texts>().Format(text, values));
}
