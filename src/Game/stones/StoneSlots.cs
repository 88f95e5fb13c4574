/// <summary>The campaign opens the slots for stones one after the other.</summary>
static class StoneSlots
{
    const string SecondText = "UI_Chapter2_1ClearRequired_Info",
        ThirdText = "UI_Chapter3_1ClearRequired_Info";

    public static bool IsOpen(int slot) =>
        slot == 0
        || OpenedBy(slot) is { } way
            && CampaignProgressService.TryGetTrack(
                way.Chapter == 2 ? CampaignProgressService.Chapter2Id : CampaignProgressService.Chapter3Id,
                CampaignDifficulty.Normal,
                out CampaignTrackProgress? track
            )
            && track.highestClearedStageIndex >= way.Stage;

    /// <summary>The key of the text that a closed slot shows.</summary>
    public static string? TextOf(int slot) =>
        slot switch
        {
            1 => SecondText,
            2 => ThirdText,
            _ => null,
        };

    /// <summary>The number of a chapter, and the place of the normal stage there that opens the slot.</summary>
    public static (int Chapter, int Stage)? OpenedBy(int slot) =>
        slot switch
        {
            1 => (2, StoneManager.EquipSlot1UnlockStageIndex),
            2 when LastBeforeThird is { } last => (2, last.GetStageCount(CampaignDifficulty.Normal) - 1),
            2 => (3, StoneManager.EquipSlot2UnlockStageIndex),
            _ => null,
        };

    /// <summary>
    /// While the game has no third chapter, the last stage of the second one opens the third slot. The text of the
    /// closed slot says so, too, and has to change with the new chapter.
    /// </summary>
    static CampaignChapterDefinition? LastBeforeThird =>
        CampaignCatalogData.LoadDefault().GetChapter(CampaignProgressService.Chapter3Id) is null
            ? CampaignCatalogData.LoadDefault().GetChapter(CampaignProgressService.Chapter2Id)
            : null;
}
