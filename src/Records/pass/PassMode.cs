/// <summary>What a pass counts, as game and server call it.</summary>
public static class PassMode
{
    public const string Xp = "xp",
        StageClear = "stage_clear",
        CampaignStageClear = "campaign_stage_clear",
        EquipmentDrawCount = "equipment_draw_count",
        HiddenMineFloor = "hidden_mine_floor",
        AstraLevel = "astra_level";

    public static readonly IReadOnlyList<string> All =
    [
        Xp,
        StageClear,
        CampaignStageClear,
        EquipmentDrawCount,
        HiddenMineFloor,
        AstraLevel,
    ];

    /// <summary>
    /// What a pass counts, by what a server says. Some tell no mode, or call everything points: a pass for stages is
    /// then known by its id.
    /// </summary>
    public static string Of(string told, string passId)
    {
        string mode = told.ToLowerInvariant();
        return mode != CampaignStageClear && IsIdOfStages(passId) ? StageClear
            : mode.Length > 0 ? mode
            : Xp;
    }

    public static bool IsIdOfStages(string passId) =>
        passId.Contains("stageclear", StringComparison.OrdinalIgnoreCase)
        || passId.Contains(StageClear, StringComparison.OrdinalIgnoreCase);
}
