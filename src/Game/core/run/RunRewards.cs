using Engine;

/// <summary>
/// What a run of the campaign pays. It is given on this device at once, and the server learns of it in order.
/// </summary>
public static class RunRewards
{
    public static List<RewardPopup.RewardItemData> Build(RunOutcome run)
    {
        int seeds = run.Stage is StageType.Tutorial or StageType.Camp
            ? 0
            : StarSeedReward.Amount(run.Order, run.Floors, run.Multiplier, run.Scale);
        return seeds > 0 ? [new(ItemIDType.StarSeed, seeds)] : [];
    }

    /// <summary>
    /// What the server pays by itself for the first clear of a stage. The player reads of it at once.
    /// </summary>
    public static IEnumerable<RewardPopup.RewardItemData> OfFirstClear(RunOutcome run, StageManager stages)
    {
        if (run is not { IsVictory: true, PaidRunId: not null, InCampaign: { } stage } || ClearedStages.Now.Has(stage))
            return [];
        stages.CampaignCatalog.TryResolve(stage, out _, out StageSetting? setting);
        return OfStage(setting?.firstClearRewards, 1);
    }

    /// <summary>Gives each reward of a run once, even if this is called again for the same run.</summary>
    /// <returns>False when some were refused.</returns>
    public static async Task<bool> Grant(RunOutcome run, IReadOnlyList<RewardPopup.RewardItemData> rewards)
    {
        if (run.PaidRunId is not { } runId)
            return true;
        int refused = 0;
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
        return refused == 0;
    }

    internal static List<RewardPopup.RewardItemData> OfStage(List<StageClearRewardEntry>? entries, int multiplier) =>
        [
            .. (entries ?? [])
                .Where(entry => entry.amount != 0)
                .Select(entry => new RewardPopup.RewardItemData(entry.itemType, entry.amount * multiplier)),
        ];
}
