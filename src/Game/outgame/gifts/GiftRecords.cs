/// <summary>The gifts of the day in the save, by their seasons.</summary>
static class GiftRecords
{
    /// <summary>The stored record itself.</summary>
    public static DailyGiftSeasonSave? Find(SaveLoadDataManager save, string? seasonId) =>
        string.IsNullOrEmpty(seasonId)
            ? null
            : save.Server.dailyGiftSeasons.Find(season => season.seasonId == seasonId);

    /// <summary>
    /// Writes the season's record as a whole: a null date or list is stored as empty and doesn't
    /// keep the former value.
    /// </summary>
    public static void Keep(
        SaveLoadDataManager save,
        string? seasonId,
        int currentDay,
        string? lastClaimDate,
        List<int>? claimedIndices,
        bool isSaved
    )
    {
        if (string.IsNullOrEmpty(seasonId))
            return;
        // The indices are copied into a new list, so later changes to the caller's list don't
        // reach the save.
        save.Server.dailyGiftSeasons.Replace(
            season => season.seasonId == seasonId,
            new()
            {
                seasonId = seasonId,
                currentDay = currentDay,
                lastClaimDate = lastClaimDate ?? "",
                claimedIndices = [.. claimedIndices ?? []],
            }
        );
        // When isSaved is false, the record is changed without asking for a save here.
        if (isSaved)
            save.SaveAccountSoon();
    }
}
