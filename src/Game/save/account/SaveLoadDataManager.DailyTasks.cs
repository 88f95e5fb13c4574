/// <summary>Gifts, quests and passes, as the server last told them.</summary>
public partial class SaveLoadDataManager
{
    /// <summary>The stored record itself.</summary>
    public DailyGiftSeasonSave? GetDailyGiftStateForSeason(string? seasonId) =>
        string.IsNullOrEmpty(seasonId) ? null : Server.dailyGiftSeasons.Find(season => season.seasonId == seasonId);

    /// <summary>
    /// The season's record is replaced by a new one, so a record taken earlier from
    /// GetDailyGiftStateForSeason is no longer the stored one and must be fetched again.
    /// </summary>
    public void ApplyDailyGiftServerCache(string? seasonId, int currentDay, string? lastClaimDate, List<int>? claimedIndices, bool save)
    {
        // Without a season there is nothing to file the gifts under, and no save is asked for
        // either.
        if (string.IsNullOrEmpty(seasonId)) return;
        Replace(Server.dailyGiftSeasons, season => season.seasonId == seasonId, new()
        {
            seasonId = seasonId,
            currentDay = currentDay,
            lastClaimDate = lastClaimDate ?? "",
            claimedIndices = [.. claimedIndices ?? []],
        });
        if (save) SaveSoonIfAllowed();
    }

    /// <summary>Does nothing: which gifts were taken is decided by the server.</summary>
    public void SetDailyGiftStateForSeason(string? seasonId, int currentDay, string? lastClaimDate, List<int>? claimedIndices) { }

    /// <summary>
    /// Each call replaces the whole state of the day. A quest that is missing from the given
    /// progress loses what was stored for it, and null counts as empty.
    /// </summary>
    public void ApplyDailyQuestServerCache(string? currentDate, List<string>? selectedQuestIds, IReadOnlyDictionary<string, int>? questProgress, List<string>? claimedQuestIds, bool milestoneClaimed, bool save)
    {
        Server.dailyQuestLastRefreshDate = currentDate ?? "";
        Server.dailyQuestSelectedIds = [.. selectedQuestIds ?? []];
        Server.dailyQuestClaimedIds = [.. claimedQuestIds ?? []];
        Server.dailyQuestMilestoneClaimed = milestoneClaimed;
        Server.dailyQuestProgressList = [];
        // A dictionary has each quest once, so the list can't hold doubles. Empty ids are skipped
        // and negative progress becomes 0.
        foreach ((string quest, int progress) in questProgress ?? new Dictionary<string, int>())
            if (quest.Length > 0) Server.dailyQuestProgressList.Add(new() { questId = quest, progress = Math.Max(0, progress) });
        if (save) SaveSoonIfAllowed();
    }

    /// <summary>
    /// Copies the list, so the caller may go on changing his own. Null leaves no passes.
    /// </summary>
    public void ApplyBattlePassServerCache(List<BattlePassListEntrySave>? passes, bool save)
    {
        Server.battlePassList = [.. passes ?? []];
        if (save) SaveSoonIfAllowed();
    }
}
