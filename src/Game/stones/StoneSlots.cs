/// <summary>The campaign opens the slots for stones one after the other.</summary>
static class StoneSlots
{
    const string SecondText = "UI_Chapter2_1ClearRequired_Info",
        ThirdText = "UI_Chapter3_1ClearRequired_Info";

    public static bool IsOpen(int slot) =>
        slot switch
        {
            0 => true,
            1 => IsCleared(CampaignProgressService.Chapter2Id, StoneManager.EquipSlot1UnlockStageIndex),
            2 when LastBeforeThird is { } last => IsCleared(
                last.chapterId,
                last.GetStageCount(CampaignDifficulty.Normal) - 1
            ),
            2 => IsCleared(CampaignProgressService.Chapter3Id, StoneManager.EquipSlot2UnlockStageIndex),
            _ => false,
        };

    /// <summary>The key of the text that a closed slot shows.</summary>
    public static string? TextOf(int slot) =>
        slot switch
        {
            1 => SecondText,
            2 => ThirdText,
            _ => null,
        };

    /// <summary>The stage that opens a slot, as players count stages: "2-1".</summary>
    public static string StageOf(int slot) =>
        slot switch
        {
            1 => $"2-{StoneManager.EquipSlot1UnlockStageIndex + 1}",
            2 when LastBeforeThird is { } last => $"2-{last.GetStageCount(CampaignDifficulty.Normal)}",
            2 => $"3-{StoneManager.EquipSlot2UnlockStageIndex + 1}",
            _ => "",
        };

    /// <summary>
    /// While the game has no third chapter, the last stage of the second one opens the third slot. The text of the
    /// closed slot says so, too, and has to change with the new chapter.
    /// </summary>
    static CampaignChapterDefinition? LastBeforeThird =>
        CampaignCatalogData.LoadDefault().GetChapter(CampaignProgressService.Chapter3Id) is null
            ? CampaignCatalogData.LoadDefault().GetChapter(CampaignProgressService.Chapter2Id)
            : null;

    static bool IsCleared(string chapter, int stage) =>
        CampaignProgressService.TryGetTrack(chapter, CampaignDifficulty.Normal, out CampaignTrackProgress? track)
        && track.highestClearedStageIndex >= stage;
}
