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
}
