/// <summary>What the server says of achievements. It is kept as clean copies, never as the caller's own records.</summary>
public partial class SaveLoadDataManager
{
    /// <summary>
    /// A null state doesn't leave the cache alone: it is replaced by the default record, so what
    /// was known before is overwritten.
    /// </summary>
    public void ApplyAchievementServerCache(AchievementSaveData? state, bool save)
    {
        state ??= AchievementSaveData.CreateDefault("default");
        ApplyAchievementServerCache(state.catalogId, state.definitionEntries, state.progressEntries, state.tierStates, state.claimStates, state.lastSyncedAtTicks, state.achievementScore, save);
    }

    /// <summary>
    /// Replaces the whole cache, never a part of it. A null list empties its counterpart in the
    /// save, so a caller that knows only some of the lists must pass the others as they are.
    /// </summary>
    public void ApplyAchievementServerCache(string? catalogId, List<AchievementDefinitionEntry>? definitionEntries, List<AchievementProgressEntry>? progressEntries, List<AchievementTierStateEntry>? tierStates, List<AchievementClaimStateEntry>? claimStates, long lastSyncedAtTicks, int achievementScore, bool save)
    {
        Server.achievementCatalogId = catalogId ?? "";
        Server.achievementLastSyncedAtTicks = lastSyncedAtTicks;
        // From here until the repair below, the save holds the caller's own lists. Nothing may
        // return or save in between, or later changes by the caller would reach the save.
        Server.achievementDefinitionEntries = definitionEntries ?? [];
        Server.achievementProgressEntries = progressEntries ?? [];
        Server.achievementTierStates = tierStates ?? [];
        Server.achievementClaimStates = claimStates ?? [];
        Server.achievementScore = achievementScore;
        // Takes clean copies of all lists.
        RepairAchievements(Server);
        // Comes after the repair, so that the save is asked for with the clean copies in place.
        if (save) SaveSoonIfAllowed();
    }

    /// <summary>
    /// Entries without an id are dropped, since states and claims refer to an achievement by it.
    /// Null texts become empty ones, and the tiers are copied too, so that no nested record stays
    /// shared with the source.
    /// </summary>
    static List<AchievementDefinitionEntry> CloneAchievementDefinitionEntries(IEnumerable<AchievementDefinitionEntry> source) =>
        [.. from entry in source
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
                tiers = CloneAchievementTierDefinitionEntries(entry.tiers),
            }];

    static List<AchievementTierDefinitionEntry> CloneAchievementTierDefinitionEntries(IEnumerable<AchievementTierDefinitionEntry> source) =>
        [.. from tier in source
            select new AchievementTierDefinitionEntry
            {
                // Order and target are raised to at least 1, so a target of 0 becomes 1 and a
                // progress of 0 stays below it. The reward is copied into a record of its own, and
                // an absent one stays null.
                tierOrder = Math.Max(1, tier.tierOrder),
                targetValue = Math.Max(1, tier.targetValue),
                title = tier.title ?? "",
                description = tier.description ?? "",
                reward = tier.reward is { } reward ? new() { rewardKey = reward.rewardKey, amount = Math.Max(0, reward.amount), param = reward.param } : null,
            }];

    /// <summary>
    /// No entry is dropped or merged here, so two of the same trigger type both stay. A progress of
    /// -3 becomes 0.
    /// </summary>
    static List<AchievementProgressEntry> CloneAchievementProgressEntries(IEnumerable<AchievementProgressEntry> source) =>
        [.. from entry in source select new AchievementProgressEntry { triggerType = entry.triggerType, progress = Math.Max(0, entry.progress) }];

    /// <summary>
    /// A state without an id is dropped. A completed tier of 0 is kept, and negative tiers and
    /// times are raised to 0.
    /// </summary>
    static List<AchievementTierStateEntry> CloneAchievementTierStates(IEnumerable<AchievementTierStateEntry> source) =>
        [.. from state in source
            where !string.IsNullOrEmpty(state.achievementId)
            select new AchievementTierStateEntry
            {
                achievementId = state.achievementId,
                completedTier = Math.Max(0, state.completedTier),
                lastCompletedAtTicks = Math.Max(0, state.lastCompletedAtTicks),
            }];

    /// <summary>
    /// A claim with a tier order below 1 is dropped and not raised as in the definitions. Raising 0
    /// to 1 would turn it into a claim on the first tier.
    /// </summary>
    static List<AchievementClaimStateEntry> CloneAchievementClaimStates(IEnumerable<AchievementClaimStateEntry> source) =>
        [.. from state in source
            where !string.IsNullOrEmpty(state.achievementId) && state.tierOrder > 0
            select new AchievementClaimStateEntry
            {
                achievementId = state.achievementId,
                tierOrder = state.tierOrder,
                claimedAtTicks = Math.Max(0, state.claimedAtTicks),
            }];
}
