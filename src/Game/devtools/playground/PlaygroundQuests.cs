using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>
/// Quests, with buttons that fulfil one of them, cut the line to the server, or count a long run for the player's
/// achievements.
/// </summary>
public sealed class PlaygroundQuests : Component
{
    public required Button quests,
        work,
        longRun,
        line;
    public required Text lineState;

    static ServerLine Line => Game.Of<ServerConnection>().Line;

    protected override void Created()
    {
        quests.Clicked += static () => PopupCanvasManager.Instance.OpenQuestPopup();
        work.Clicked += Work;
        longRun.Clicked += static () => Travel().Watch("a long run");
        line.Clicked += () =>
        {
            Line.IsCut = !Line.IsCut;
            ShowLine();
        };
    }

    protected override void Started() => Run(Co_Prepare());

    IEnumerator Co_Prepare()
    {
        ShowLine();
        yield return TryoutAccount.Co_Prepare();
        yield return UserCurrencyManager.Instance.InitializeCurrency();
        yield return DailyQuestManager.Instance.SyncAsync();
        quests.Press();
    }

    void ShowLine() => lineState.Show(Line.IsCut ? "quests.line_cut" : "quests.line");

    /// <summary>The run also clears the first chapter, if the server is one for developers.</summary>
    static async Task Travel()
    {
        AchievementManager achievements = AchievementManager.Instance;
        foreach (
            (AchievementTriggerType counts, int amount) in (ReadOnlySpan<(AchievementTriggerType, int)>)
                [
                    (AchievementTriggerType.ClearRoom, 60),
                    (AchievementTriggerType.CollectGold, 775),
                    (AchievementTriggerType.CollectKey, 22),
                    (AchievementTriggerType.CollectPickaxe, 14),
                    (AchievementTriggerType.KillBossWithoutHit, 1),
                ]
        )
            achievements.UpdateProgress(counts, amount);
        var answer = await BackendClient.Ask(
            BackendClients.Save.SetHighestNormalStageClearedForDevCheatAsync(
                CampaignProgressService.LegacyChapterOneNormalLastStageIndex,
                CancellationToken.None
            )
        );
        // Without an answer the server is away, or the player is no developer.
        if (answer.Granted is not { } told)
            return;
        CampaignProgressService.ApplyConfirmedHighestNormalStageCleared(told.highestNormalStageCleared);
        achievements.RefreshFromSaveCache(emitEvents: true);
    }

    /// <summary>Fulfils the first quest that isn't done.</summary>
    static void Work()
    {
        DailyQuestManager today = DailyQuestManager.Instance;
        if (
            today.SelectedQuests.FirstOrDefault(quest => !today.IsQuestCompleted(quest)) is not { } next
            || today.Config.GetQuestById(next) is not { } quest
        )
            return;
        today.ReportProgress(quest.questType, quest.targetValue);
    }
}
