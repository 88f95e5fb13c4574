using Engine;
using OutGame.Auth;

/// <summary>
/// The player's achievements. What only the device sees, such as fights and finds, is counted here and reported to the
/// server. All other totals follow from the save (see <see cref="ForeseenTotals"/>). Totals and claims are kept in the
/// save, so they always belong to the account that plays.
/// </summary>
public sealed partial class AchievementManager : Singleton<AchievementManager>, IForgetsAccount
{
    /// <summary>How many steps of each achievement were done at the last look, so that new ones are noticed.</summary>
    readonly Dictionary<string, int> _done = [];
    readonly ClaimedSteps _claimed = new();

    /// <summary>
    /// The server's totals where it has accepted less than was counted here. It may accept the rest once it has the
    /// reports of all runs.
    /// </summary>
    readonly Dictionary<AchievementTriggerType, int> _doubted = [];
    AchievementList? _list;
    bool _isUnsaved,
        _isTelling;

    /// <summary>The server doesn't know yet of everything that was counted here.</summary>
    bool _isUntold;

    /// <summary>Raised with the achievement and its step, as "id_step".</summary>
    public event Action<string>? OnAchievementCompleted;

    /// <summary>Totals, claims or the score may have changed.</summary>
    public event Action? OnProgressChanged;

    public IReadOnlyList<Achievement> All =>
        (_list ??= Game.Of<Content>().Get<AchievementList>(AchievementList.ResourceName)).achievements;

    public int Score => Server.achievementScore;

    /// <summary>Fights and deals of other runs don't count.</summary>
    public static bool IsNormalModeAchievementRun() =>
        SaveLoadDataManager.Instance.CurrentGameMode is GameModeType.Normal or GameModeType.Tutorial;

    static ServerAuthorityData Server => SaveLoadDataManager.Instance.Server;

    public int GetTotalProgress(AchievementTriggerType counts) =>
        ForeseenTotals.Of(Server, counts)
        ?? Math.Min(StoredTotal(counts), _doubted.GetValueOrDefault(counts, int.MaxValue));

    /// <summary>The first step whose reward waits, or else the one that the player is working on.</summary>
    public (int Step, int Total, bool CanClaim) GetFocus(Achievement achievement)
    {
        int total = GetTotalProgress(achievement.counts),
            done = achievement.DoneAt(total);
        for (int step = 1; step <= done; step++)
            if (!IsClaimed(achievement.id, step))
                return (step, total, true);
        return (Math.Min(done + 1, achievement.Steps), total, false);
    }

    public bool IsClaimed(string achievementId, int step) =>
        _claimed.Of(Server).TryGetValue(achievementId, out HashSet<int>? steps) && steps.Contains(step);

    public bool IsCompleted(Achievement achievement) =>
        !GetFocus(achievement).CanClaim
        && achievement.DoneAt(GetTotalProgress(achievement.counts)) >= achievement.Steps;

    public bool HasClaimableAchievementRewards() => All.Any(one => GetFocus(one).CanClaim);

    /// <summary>Counts what only this device sees.</summary>
    public void UpdateProgress(AchievementTriggerType counts, int amount)
    {
        if (amount < 1 || All.FirstOrDefault(one => one.counts == counts && one.onAFloor > 0) is not { } achievement)
            return;
        int before = StoredTotal(counts),
            now = (int)Math.Min((long)before + amount, int.MaxValue);
        Raise(counts, now);
        _isUntold = true;
        _done.TryAdd(achievement.id, achievement.DoneAt(before));
        Compare(achievement, now, emitEvents: true);
        OnProgressChanged.Tell("achievements");
    }

    /// <summary>Called when the save has changed.</summary>
    public void RefreshFromSaveCache(bool emitEvents)
    {
        foreach (Achievement achievement in All)
            Compare(achievement, GetTotalProgress(achievement.counts), emitEvents);
        OnProgressChanged.Tell("achievements");
    }

    /// <summary>
    /// Takes over what the server knows of all achievements. Its answer may be older than what is known here, so no
    /// total ever goes down.
    /// </summary>
    /// <param name="sent">The totals that were sent with the request.</param>
    public void ReplaceState(AchievementStateResponse state, IReadOnlyList<AchievementProgressEntryFb>? sent = null)
    {
        // Some refusals tell nothing but their reason.
        if (state.definitionEntries.Count == 0)
            return;
        bool isBehind = TakeTotals(state.progressEntries, sent);
        TakeClaims(state.claimStates);
        if (state.achievementScore > Server.achievementScore)
        {
            Server.achievementScore = state.achievementScore;
            Server.achievementNameplateTier = AchievementNameplateRules.ComputeTierIndexFromScore(
                state.achievementScore
            );
            _isUnsaved = true;
        }
        // Nothing is written for an answer without news.
        if (_isUnsaved)
            Server.achievementLastSyncedAtTicks = Math.Max(
                Server.achievementLastSyncedAtTicks,
                state.lastSyncedAtTicks
            );
        // A server that refuses a report hasn't kept the totals in it.
        _isUntold = isBehind || !state.ok;
        RefreshFromSaveCache(emitEvents: false);
    }

    /// <summary>Forgets what was counted, because another account plays from now on.</summary>
    public void ForgetAccount()
    {
        _done.Clear();
        _doubted.Clear();
        _isUntold = false;
        _isUnsaved = false;
    }

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        Game.Application.Paused += Leave;
        Game.Application.Quitting += Quit;
    }

    /// <summary>Saves once per step, however much was counted in it.</summary>
    protected override void LateUpdate()
    {
        if (!_isUnsaved || !SaveLoadDataManager.Instance.CanSave)
            return;
        _isUnsaved = false;
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
    }

    protected override void Destroyed()
    {
        Game.Application.Paused -= Leave;
        Game.Application.Quitting -= Quit;
        base.Destroyed();
    }

    /// <returns>Whether any total of the server is lower than what was counted here.</returns>
    bool TakeTotals(List<AchievementProgressEntryFb> entries, IReadOnlyList<AchievementProgressEntryFb>? sent)
    {
        bool isBehind = false;
        foreach (Achievement achievement in All)
        {
            if (achievement.onAFloor == 0)
                continue;
            AchievementTriggerType counts = achievement.counts;
            int told = entries.Find(entry => entry.triggerType == (int)counts)?.progress ?? 0;
            isBehind |= StoredTotal(counts) > told;
            if (sent?.FirstOrDefault(entry => entry.triggerType == (int)counts)?.progress > told)
                _doubted[counts] = told;
            else if (sent is not null)
                _doubted.Remove(counts);
            Raise(counts, told);
        }
        return isBehind;
    }

    void TakeClaims(List<AchievementTierClaimFb> claims)
    {
        foreach (AchievementTierClaimFb claim in claims)
        {
            if (IsClaimed(claim.achievementId, claim.tierOrder))
                continue;
            Server.achievementClaimStates.Add(
                new()
                {
                    achievementId = claim.achievementId,
                    tierOrder = claim.tierOrder,
                    claimedAtTicks =
                        claim.claimedAtMs < 1 ? 0 : DateTimeOffset.FromUnixTimeMilliseconds(claim.claimedAtMs).UtcTicks,
                }
            );
            _isUnsaved = true;
        }
    }

    static int StoredTotal(AchievementTriggerType counts)
    {
        foreach (AchievementProgressEntry entry in Server.achievementProgressEntries)
            if (entry.triggerType == counts)
                return entry.progress;
        return 0;
    }

    void Raise(AchievementTriggerType counts, int total)
    {
        if (total <= StoredTotal(counts))
            return;
        if (Server.achievementProgressEntries.Find(entry => entry.triggerType == counts) is { } known)
            known.progress = total;
        else
            Server.achievementProgressEntries.Add(new() { triggerType = counts, progress = total });
        _isUnsaved = true;
    }

    /// <summary>
    /// Raises <see cref="OnAchievementCompleted"/> for each step that is new since the last look. The first look only
    /// remembers how things stand.
    /// </summary>
    void Compare(Achievement achievement, int total, bool emitEvents)
    {
        int now = achievement.DoneAt(total),
            before = _done.GetValueOrDefault(achievement.id, now);
        _done[achievement.id] = now;
        if (emitEvents)
            for (int step = before + 1; step <= now; step++)
                OnAchievementCompleted.Tell($"{achievement.id}_{step}", "achievements");
    }

    void Leave() => FlushPendingProgressAsync().Watch("telling of achievements");

    Task Quit()
    {
        Leave();
        return Task.CompletedTask;
    }

    /// <summary>
    /// The claimed steps by achievement. The save has them in one long list, which would be slow to search for each
    /// row. That list only grows, unless another save replaces it.
    /// </summary>
    sealed class ClaimedSteps
    {
        readonly Dictionary<string, HashSet<int>> _steps = new(StringComparer.OrdinalIgnoreCase);
        List<AchievementClaimStateEntry>? _of;
        int _count;

        public Dictionary<string, HashSet<int>> Of(ServerAuthorityData server)
        {
            List<AchievementClaimStateEntry> claims = server.achievementClaimStates;
            if (claims != _of)
            {
                _steps.Clear();
                _count = 0;
                _of = claims;
            }
            for (; _count < claims.Count; _count++)
            {
                string id = claims[_count].achievementId!; // Repairs leave out claims without one.
                if (!_steps.TryGetValue(id, out HashSet<int>? steps))
                    _steps[id] = steps = [];
                steps.Add(claims[_count].tierOrder);
            }
            return _steps;
        }
    }
}
