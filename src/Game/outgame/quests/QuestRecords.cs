/*
 * Moves the daily quests between the running game and the account's save. Keep overwrites the
 * stored record, Read builds a status from it, and Merge joins the records of two saves. The
 * stored date ties them together: Read accepts today's record alone, and Merge uses the date to
 * decide which day wins.
 */
using OutGame.Auth;
using static DailyQuestService;

/// <summary>The daily quests in the save.</summary>
static class QuestRecords
{
    /// <summary>
    /// Replaces the whole record and copies the lists, so later changes to the caller's lists don't
    /// reach the save. Null counts as empty. With isSaved false it changes memory only, and the
    /// caller must see to the writing, as QuestSaving does.
    /// </summary>
    public static void Keep(
        SaveLoadDataManager save,
        string? currentDate,
        List<string>? selectedQuestIds,
        IReadOnlyDictionary<string, int>? questProgress,
        List<string>? claimedQuestIds,
        bool milestoneClaimed,
        bool isSaved
    )
    {
        ServerAuthorityData kept = save.Server;
        kept.dailyQuestLastRefreshDate = currentDate ?? "";
        kept.dailyQuestSelectedIds = [.. selectedQuestIds ?? []];
        kept.dailyQuestClaimedIds = [.. claimedQuestIds ?? []];
        kept.dailyQuestMilestoneClaimed = milestoneClaimed;
        kept.dailyQuestProgressList = [];
        foreach ((string quest, int progress) in questProgress ?? new Dictionary<string, int>())
            if (quest.Length > 0)
                kept.dailyQuestProgressList.Add(new() { questId = quest, progress = Math.Max(0, progress) });
        if (isSaved)
            save.SaveAccountSoon();
    }

    /// <summary>
    /// Joins what was done on two devices. The server hears of most of it only by the claim, so no answer would bring
    /// it back.
    /// </summary>
    public static void Merge(ServerAuthorityData from, ServerAuthorityData to)
    {
        // Compares character by character, so it follows the calendar only while the date strings
        // sort that way. An empty date, which Keep writes for null, comes before every other.
        int later = string.CompareOrdinal(from.dailyQuestLastRefreshDate, to.dailyQuestLastRefreshDate);
        if (later < 0)
            return;
        // A newer day replaces the older one completely. The progress list is emptied so that the
        // loop below fills it from the newer record alone. On the same day, only progress is
        // joined.
        if (later > 0)
        {
            to.dailyQuestLastRefreshDate = from.dailyQuestLastRefreshDate;
            to.dailyQuestSelectedIds = [.. from.dailyQuestSelectedIds];
            to.dailyQuestClaimedIds = [.. from.dailyQuestClaimedIds];
            to.dailyQuestMilestoneClaimed = from.dailyQuestMilestoneClaimed;
            to.dailyQuestProgressList = [];
        }
        // Takes the larger amount, not the sum, which would count twice what both saves already
        // held: 3 and 5 give 5. Missing quests are added as new entries, so the two saves share
        // none.
        foreach (DailyQuestProgressEntry done in from.dailyQuestProgressList)
            if (to.dailyQuestProgressList.Find(other => other.questId == done.questId) is { } known)
                known.progress = Math.Max(known.progress, done.progress);
            else
                to.dailyQuestProgressList.Add(new() { questId = done.questId, progress = done.progress });
    }

    /// <summary>Null when they are of another day or another player.</summary>
    public static DailyQuestStatus? Read(SaveLoadDataManager save)
    {
        // Without a synced clock, today's date can't be relied on, so nothing is read. A record
        // with no selected quests counts as none.
        ServerAuthorityData kept = save.Server;
        if (
            !DailyQuestClientTime.IsClockSynced
            || !save.IsLocalOwnedBy(AuthRuntimeContext.Uid)
            || kept.dailyQuestLastRefreshDate != DailyQuestClientTime.GetAuthoritativeLocalDateString()
            || kept.dailyQuestSelectedIds.Count == 0
        )
            return null;
        // The count takes in claimed quests only if they are selected: with A, B and C selected
        // and A and X claimed, it is 1.
        var status = new DailyQuestStatus
        {
            currentDate = kept.dailyQuestLastRefreshDate,
            selectedQuests = [.. kept.dailyQuestSelectedIds],
            claimedQuests = [.. kept.dailyQuestClaimedIds],
            milestoneClaimed = kept.dailyQuestMilestoneClaimed,
            completedCount = kept.dailyQuestSelectedIds.Count(kept.dailyQuestClaimedIds.Contains),
        };
        foreach (DailyQuestProgressEntry entry in kept.dailyQuestProgressList)
            if (entry.questId is { Length: > 0 } quest)
                status.questProgress[quest] = Math.Max(0, entry.progress);
        return status;
    }
}
