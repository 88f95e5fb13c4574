using Engine;

/// <summary>What a run pays. It is given on this device at once, and the server learns of it in order.</summary>
public static class RunRewards
{
    public static List<RewardPopup.RewardItemData> Build(RunOutcome run, StageManager stages)
    {
        if (run.Mode != GameModeType.Normal) return run.IsVictory ? OfStage(stages.GetStageSetting(run.Stage)?.clearRewards, run.Multiplier) : [];
        int seeds = run.Stage is StageType.Tutorial or StageType.Camp ? 0 : StarSeedReward.Amount(run.Order, run.Floors, run.Multiplier, run.Scale);
        return seeds > 0 ? [new(ItemIDType.StarSeed, seeds)] : [];
    }

    /// <summary>Each line once, however often it is asked for. Those that were refused are told.</summary>
    public static async Task<int> Grant(RunOutcome run, IReadOnlyList<RewardPopup.RewardItemData> rewards)
    {
        int refused = 0;
        if (run.Name.Length == 0) return refused;
        for (int line = 0; line < rewards.Count; line++)
            if (!await ItemManager.GrantRewardAsync(rewards[line], run.IsVictory ? "StageClear" : "StageDefeat", $"runReward:{run.Name}:{line}:{rewards[line].itemType}")) refused++;
        if (refused > 0) Log.Warning($"[run] {refused} of {rewards.Count} rewards were refused");
        return refused;
    }

    static List<RewardPopup.RewardItemData> OfStage(List<StageClearRewardEntry>? entries, int multiplier) =>
        [.. (entries ?? []).Where(entry => entry.amount != 0).Select(entry => new RewardPopup.RewardItemData(entry.itemType, entry.amount * multiplier))];
}
