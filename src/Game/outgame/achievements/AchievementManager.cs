using Engine;

/// <summary>
/// What the player achieves. Fights and finds are counted here and told to the server; all else follows from the save.
/// What is done and what was taken stand in the save, so they are always those of whoever plays.
/// </summary>
public sealed partial class AchievementManager : Singleton<AchievementManager>
{
    /// <summary>Steps as they were when somebody last looked, by achievement.</summary>
    readonly Dictionary<string, int> _done = [];
    readonly ClaimedSteps _claimed = new();

    /// <summary>
    /// How much the server believes of totals that are higher here. It may believe the rest once it has heard of all
    /// runs.
    /// </summary>
    readonly Dictionary<AchievementTriggerType, int> _doubted = [];
    AchievementList? _list;
    bool _isUnsaved,
        _isTelling;

    /// <summary>The server doesn't know all that was done here.</summary>
    bool _isUntold;

    /// <summary>Told with "id_step".</summary>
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
        ForeseenTotals.Of(Server, counts) ?? Math.Min(Told(counts), _doubted.GetValueOrDefault(counts, int.MaxValue));

    /// <summary>The step that the player works on, or the first one whose reward waits.</summary>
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
        int before = Told(counts),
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
    /// Takes over how the server sees all achievements. Its answer may be older than what is known here, so nothing
    /// ever gets less.
    /// </summary>
    /// <param name="sent">The totals that the server was told with the question.</param>
    public void ReplaceState(AchievementStateResponse state, IReadOnlyList<AchievementProgressEntryFb>? sent = null)
    {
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
        // A refusal has changed nothing there, whatever it tells.
        _isUntold = isBehind || !state.ok;
        RefreshFromSaveCache(emitEvents: false);
    }

    /// <summary>Forgets what was counted, because another account plays from now on.</summary>
    public void Forget()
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

    /// <summary>However many coins a step brings, they are written once.</summary>
    protected override void LateUpdate()
    {
        if (_isUnsaved)
            Save(immediate: false);
    }

    protected override void Destroyed()
    {
        Game.Application.Paused -= Leave;
        Game.Application.Quitting -= Quit;
        base.Destroyed();
    }

    /// <returns>Whether the server counts less of something than was done here.</returns>
    bool TakeTotals(List<AchievementProgressEntryFb> entries, IReadOnlyList<AchievementProgressEntryFb>? sent)
    {
        bool isBehind = false;
        foreach (Achievement achievement in All)
        {
            if (achievement.onAFloor == 0)
                continue;
            AchievementTriggerType counts = achievement.counts;
            int told = entries.Find(entry => entry.triggerType == (int)counts)?.progress ?? 0;
            isBehind |= Told(counts) > told;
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

    static int Told(AchievementTriggerType counts)
    {
        foreach (AchievementProgressEntry entry in Server.achievementProgressEntries)
            if (entry.triggerType == counts)
                return entry.progress;
        return 0;
    }

    void Raise(AchievementTriggerType counts, int total)
    {
        if (total <= Told(counts))
            return;
        if (Server.achievementProgressEntries.Find(entry => entry.triggerType == counts) is { } known)
            known.progress = total;
        else
            Server.achievementProgressEntries.Add(new() { triggerType = counts, progress = total });
        _isUnsaved = true;
    }

    /// <summary>
    /// Tells the steps that are new since the last look. The first look at an achievement tells none.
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

    void Save(bool immediate)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!save.CanSave)
            return;
        _isUnsaved = false;
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate);
    }

    void Leave()
    {
        if (_isUnsaved)
            Save(immediate: true);
        FlushPendingProgressAsync().Watch("telling of achievements");
    }

    Task Quit()
    {
        Leave();
        return Task.CompletedTask;
    }

    /// <summary>The steps that were taken, so that nobody searches a list of hundreds for each row.</summary>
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
                if (claims[_count].achievementId is not { } id)
                    continue;
                if (!_steps.TryGetValue(id, out HashSet<int>? steps))
                    _steps[id] = steps = [];
                steps.Add(claims[_count].tierOrder);
            }
            return _steps;
        }
    }
}
