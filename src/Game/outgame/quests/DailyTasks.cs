/*
 * Writes what the server told about gifts, quests and passes into the server part of the save.
 * Each setter replaces the old state instead of merging into it, and stores new lists, so later
 * changes to the caller's lists don't reach the save. With isSaved false the change is made in
 * memory and no save is requested. The setters don't look at AreOfPlayer; that is for callers to
 * ask.
 */
using OutGame.Auth;

/// <summary>Gifts, quests and passes, as the server last told them.</summary>
public sealed class DailyTasks(SaveLoadDataManager save)
{
    ServerAuthorityData Server => save.Server;

    /// <summary>Whether the save belongs to the player who is signed in.</summary>
    public bool AreOfPlayer => save.LocalOwnerUid.Length == 0 || save.LocalOwnerUid == AuthRuntimeContext.Uid;

    /// <summary>The stored record itself.</summary>
    public DailyGiftSeasonSave? GiftsOf(string? seasonId) =>
        string.IsNullOrEmpty(seasonId) ? null : Server.dailyGiftSeasons.Find(season => season.seasonId == seasonId);

    public void SetGifts(
        string? seasonId,
        int currentDay,
        string? lastClaimDate,
        List<int>? claimedIndices,
        bool isSaved
    )
    {
        if (string.IsNullOrEmpty(seasonId))
            return;
        // The season's entry is replaced as a whole: null indices leave it with no claimed days.
        // Other seasons stay as they are.
        Server.dailyGiftSeasons.Replace(
            season => season.seasonId == seasonId,
            new()
            {
                seasonId = seasonId,
                currentDay = currentDay,
                lastClaimDate = lastClaimDate ?? "",
                claimedIndices = [.. claimedIndices ?? []],
            }
        );
        if (isSaved)
            save.SaveAccountSoon();
    }

    public void SetQuests(
        string? currentDate,
        List<string>? selectedQuestIds,
        IReadOnlyDictionary<string, int>? questProgress,
        List<string>? claimedQuestIds,
        bool milestoneClaimed,
        bool isSaved
    )
    {
        Server.dailyQuestLastRefreshDate = currentDate ?? "";
        Server.dailyQuestSelectedIds = [.. selectedQuestIds ?? []];
        Server.dailyQuestClaimedIds = [.. claimedQuestIds ?? []];
        Server.dailyQuestMilestoneClaimed = milestoneClaimed;
        // Starts from an empty list, so a quest missing from the new progress loses its old entry.
        Server.dailyQuestProgressList = [];
        // Entries without an id are dropped, and a progress of -2 is stored as 0.
        foreach ((string quest, int progress) in questProgress ?? new Dictionary<string, int>())
            if (quest.Length > 0)
                Server.dailyQuestProgressList.Add(new() { questId = quest, progress = Math.Max(0, progress) });
        if (isSaved)
            save.SaveAccountSoon();
    }

    public void SetPasses(List<BattlePassListEntrySave>? passes, bool isSaved)
    {
        // Null clears the list of passes.
        Server.battlePassList = [.. passes ?? []];
        if (isSaved)
            save.SaveAccountSoon();
    }
}
