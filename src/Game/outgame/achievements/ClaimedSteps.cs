/// <summary>
/// The steps whose rewards were taken, by achievement. The save has them in one long list, which would be slow to
/// search for each row. That list only grows, unless another save replaces it.
/// </summary>
sealed class ClaimedSteps
{
    readonly Dictionary<string, HashSet<int>> _steps = new(StringComparer.OrdinalIgnoreCase);
    List<AchievementClaimStateEntry>? _of;
    int _count;

    static List<AchievementClaimStateEntry> Kept => SaveLoadDataManager.Instance.Server.achievementClaimStates;

    public bool Has(string achievement, int step)
    {
        List<AchievementClaimStateEntry> claims = Kept;
        if (claims != _of)
        {
            _steps.Clear();
            _count = 0;
            _of = claims;
        }
        for (; _count < claims.Count; _count++)
        {
            string id = claims[_count].achievementId!; // Repairs leave out claims without one.
            if (!_steps.TryGetValue(id, out HashSet<int>? known))
                _steps[id] = known = [];
            known.Add(claims[_count].tierOrder);
        }
        return _steps.TryGetValue(achievement, out HashSet<int>? steps) && steps.Contains(step);
    }

    /// <summary>Adds those that the server has paid. False when all were known.</summary>
    public bool Take(List<AchievementTierClaimFb> paid)
    {
        int before = Kept.Count;
        foreach (AchievementTierClaimFb claim in paid)
            if (!Has(claim.achievementId, claim.tierOrder))
                Kept.Add(
                    new()
                    {
                        achievementId = claim.achievementId,
                        tierOrder = claim.tierOrder,
                        claimedAtTicks =
                            claim.claimedAtMs < 1
                                ? 0
                                : DateTimeOffset.FromUnixTimeMilliseconds(claim.claimedAtMs).UtcTicks,
                    }
                );
        return Kept.Count > before;
    }
}
