using Engine;

/// <summary>What a run pays. It is given on this device at once, and the server learns of it in order.</summary>
public static class RunRewards
{
    public static List<RewardPopup.RewardItemData> Build(RunOutcome run, StageManager stages)
    {
        if (run is { Mode: GameModeType.Classic, IsVictory: true })
            return OfCheckpoints(run.Multiplier);
        if (run.Mode != GameModeType.Normal)
            return run.IsVictory
                ? OfStage(stages.GetStageSetting(run.Stage)?.clearRewards, SpecialMultiplier(run))
                : [];
        int seeds = run.Stage is StageType.Tutorial or StageType.Camp
            ? 0
            : StarSeedReward.Amount(run.Order, run.Floors, run.Multiplier, run.Scale);
        return seeds > 0 ? [new(ItemIDType.StarSeed, seeds)] : [];
    }

    /// <summary>
    /// What the server pays by itself for the first clear of a stage. The player reads of it at once.
    /// </summary>
    public static IEnumerable<RewardPopup.RewardItemData> OfFirstClear(
        RunOutcome run,
        StageManager stages,
        ServerAuthorityData server
    )
    {
        if (run is not { IsVictory: true, PaidRunId: not null })
            return [];
        StageSetting? stage = null;
        if (run.Route is { } route)
        {
            if (!CampaignProgressService.IsStageCleared(route))
                stages.CampaignCatalog.TryResolve(route, out _, out stage);
        }
        else if (run.ListedIndex is { } index && index > server.highestNormalStageCleared)
            stage = stages.NormalStages.Find(index);
        return OfStage(stage?.firstClearRewards, 1);
    }

    /// <summary>Gives each reward of a run once, even if this is called again for the same run.</summary>
    /// <returns>How many lines were refused.</returns>
    public static async Task<int> Grant(RunOutcome run, IReadOnlyList<RewardPopup.RewardItemData> rewards)
    {
        int refused = 0;
        if (run.PaidRunId is not { } runId)
            return refused;
        string reason = run.IsVictory ? "StageClear" : "StageDefeat";
        for (int line = 0; line < rewards.Count; line++)
        {
            string id = $"runReward:{runId}:{line}:{rewards[line].itemType}";
            bool isGiven = await ItemManager.GrantRewardAsync(rewards[line], reason, id);
            if (!isGiven)
                refused++;
        }
        if (refused > 0)
            Log.Warning($"[run] {refused} of {rewards.Count} rewards were refused");
        return refused;
    }

    /// <summary>
    /// The bosses of a classic run pay once for each level. What was taken on the way isn't paid again.
    /// </summary>
    static List<RewardPopup.RewardItemData> OfCheckpoints(int multiplier)
    {
        int level = EventModeData.GetModeLevel(GameModeType.Classic);
        int paid = SaveLoadDataManager.Instance.BestFloors.PaidThrough(level);
        int gems = 0;
        foreach (
            (int floor, int reward) in EventModeData.ClassicCheckpointFloors.Zip(EventModeData.ClassicCheckpointRewards)
        )
            if (floor > paid)
                gems += reward;
        return gems > 0 ? [new(ItemIDType.StarGem, gems * multiplier)] : [];
    }

    /// <summary>On some days the server pays more for the same keys.</summary>
    static int SpecialMultiplier(RunOutcome run)
    {
        const int Highest = ModeBoost.HighestMultiplier;
        int today =
            EventAttemptPendingStore.Find(SaveLoadDataManager.Instance.Progress.currentEventAttemptId)
                is { useServerEntryRefundV2: true } entry
            && entry.mode == $"{run.Mode}"
                ? Math.Clamp(entry.eventRewardMultiplier, 1, Highest)
                : 1;
        return Math.Min(Highest, today * run.Multiplier);
    }

    static List<RewardPopup.RewardItemData> OfStage(List<StageClearRewardEntry>? entries, int multiplier) =>
        [
            .. (entries ?? [])
                .Where(entry => entry.amount != 0)
                .Select(entry => new RewardPopup.RewardItemData(entry.itemType, entry.amount * multiplier)),
        ];
}
