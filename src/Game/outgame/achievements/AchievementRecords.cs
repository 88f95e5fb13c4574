/// <summary>
/// Keeps the server's answers about achievements in the save: as clean copies, never as the caller's own records.
/// </summary>
public static class AchievementRecords
{
    /// <summary>
    /// Overwrites whatever the save holds, so totals, claims and score can go down here, unlike in
    /// AchievementManager.ReplaceState. The lists must not be null, since Repair reads through each
    /// of them. With isSaved false, this method asks for no saving.
    /// </summary>
    public static void Keep(SaveLoadDataManager save, AchievementSaveData state, bool isSaved)
    {
        ServerAuthorityData server = save.Server;
        server.achievementCatalogId = state.catalogId;
        server.achievementLastSyncedAtTicks = state.lastSyncedAtTicks;
        // For a moment the save shares this list and the next ones with the caller.
        server.achievementDefinitionEntries = state.definitionEntries;
        server.achievementProgressEntries = state.progressEntries;
        server.achievementTierStates = state.tierStates;
        server.achievementClaimStates = state.claimStates;
        server.achievementScore = state.achievementScore;
        // Must follow the assignments: it swaps the shared lists for copies and works out the
        // nameplate tier, which isn't taken from state.
        Repair(server);
        if (isSaved)
            save.SaveAccountSoon();
    }

    /// <summary>Replaces all lists by clean copies, without incomplete entries and negative numbers.</summary>
    public static void Repair(ServerAuthorityData server)
    {
        if (string.IsNullOrWhiteSpace(server.achievementCatalogId))
            server.achievementCatalogId = AchievementManager.Catalog;
        server.achievementDefinitionEntries = CopyDefinitions(server.achievementDefinitionEntries);
        server.achievementProgressEntries = CopyProgress(server.achievementProgressEntries);
        server.achievementTierStates = CopyTierStates(server.achievementTierStates);
        // The new list object is also what makes ClaimedSteps drop its index and read all claims
        // again.
        server.achievementClaimStates = CopyClaims(server.achievementClaimStates);
        server.achievementLastSyncedAtTicks = Math.Max(0, server.achievementLastSyncedAtTicks);
        server.achievementScore = Math.Max(0, server.achievementScore);
        // Needs the score already raised to zero: -5 is ranked as 0.
        server.achievementNameplateTier = AchievementNameplateRules.ComputeTierIndexFromScore(server.achievementScore);
    }

    /// <summary>
    /// Entries without an id are left out; the others keep their order, and missing texts become
    /// empty ones.
    /// </summary>
    static List<AchievementDefinitionEntry> CopyDefinitions(IEnumerable<AchievementDefinitionEntry> source) =>
        [
            .. from entry in source
            where !string.IsNullOrEmpty(entry.achievementId)
            select new AchievementDefinitionEntry
            {
                achievementId = entry.achievementId,
                triggerType = entry.triggerType,
                title = entry.title ?? "",
                description = entry.description ?? "",
                iconKey = entry.iconKey ?? "",
                isHidden = entry.isHidden,
                sortOrder = Math.Max(0, entry.sortOrder),
                tiers = CopyTiers(entry.tiers),
            },
        ];

    /// <summary>
    /// Leaves no tier out: order and target are raised to at least 1, so a target of 0 becomes 1. A
    /// missing reward stays null, while a negative amount becomes 0.
    /// </summary>
    static List<AchievementTierDefinitionEntry> CopyTiers(IEnumerable<AchievementTierDefinitionEntry> source) =>
        [
            .. from tier in source
            select new AchievementTierDefinitionEntry
            {
                tierOrder = Math.Max(1, tier.tierOrder),
                targetValue = Math.Max(1, tier.targetValue),
                title = tier.title ?? "",
                description = tier.description ?? "",
                reward = tier.reward is { } reward
                    ? new()
                    {
                        rewardKey = reward.rewardKey,
                        amount = Math.Max(0, reward.amount),
                        param = reward.param,
                    }
                    : null,
            },
        ];

    /// <summary>
    /// CountedTotals raises progress inside these entries, so sharing them would change the
    /// caller's records as well.
    /// </summary>
    static List<AchievementProgressEntry> CopyProgress(IEnumerable<AchievementProgressEntry> source) =>
        [
            .. from entry in source
            select new AchievementProgressEntry
            {
                triggerType = entry.triggerType,
                progress = Math.Max(0, entry.progress),
            },
        ];

    /// <summary>
    /// Unlike a claim's tier, completedTier may be 0, so -1 becomes 0 and the entry stays.
    /// </summary>
    static List<AchievementTierStateEntry> CopyTierStates(IEnumerable<AchievementTierStateEntry> source) =>
        [
            .. from state in source
            where !string.IsNullOrEmpty(state.achievementId)
            select new AchievementTierStateEntry
            {
                achievementId = state.achievementId,
                completedTier = Math.Max(0, state.completedTier),
                lastCompletedAtTicks = Math.Max(0, state.lastCompletedAtTicks),
            },
        ];

    /// <summary>
    /// ClaimedSteps uses the id as a dictionary key, which can't be null. A tier below 1 is dropped
    /// and not raised, as raising 0 to 1 would mark the first step as taken.
    /// </summary>
    static List<AchievementClaimStateEntry> CopyClaims(IEnumerable<AchievementClaimStateEntry> source) =>
        [
            .. from state in source
            where !string.IsNullOrEmpty(state.achievementId) && state.tierOrder > 0
            select new AchievementClaimStateEntry
            {
                achievementId = state.achievementId,
                tierOrder = state.tierOrder,
                claimedAtTicks = Math.Max(0, state.claimedAtTicks),
            },
        ];
}
