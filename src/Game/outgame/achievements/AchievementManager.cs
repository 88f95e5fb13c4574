using Engine;
using OutGame.Auth;

/// <summary>
/// The player's achievements. Each counts one thing and pays for the steps on the way. What only devices see is in
/// <see cref="CountedTotals"/>, all else follows from the account's progress (<see cref="AchievedTotals"/>).
/// </summary>
public sealed partial class AchievementManager : Singleton<AchievementManager>, IForgetsAccount
{
    readonly CountedTotals _counted = new();
    readonly ForeseenTotals _foreseen = new();
    readonly ClaimedSteps _claimed = new();

    /// <summary>How many steps of each achievement were done at the last look, so that new ones are noticed.</summary>
    readonly Dictionary<string, int> _done = [];
    AchievementList? _list;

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

    public int GetTotalProgress(AchievementTriggerType counts) => _foreseen.Of(counts) ?? _counted.Of(counts);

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

    public bool IsClaimed(string achievementId, int step) => _claimed.Has(achievementId, step);

    public bool IsCompleted(Achievement achievement) =>
        !GetFocus(achievement).CanClaim
        && achievement.DoneAt(GetTotalProgress(achievement.counts)) >= achievement.Steps;

    public bool HasClaimableAchievementRewards() => All.Any(one => GetFocus(one).CanClaim);

    /// <summary>Counts what only this device sees.</summary>
    public void UpdateProgress(AchievementTriggerType counts, int amount)
    {
        if (amount < 1 || All.FirstOrDefault(one => one.counts == counts && one.onAFloor > 0) is not { } achievement)
            return;
        (int before, int now) = _counted.Add(counts, amount);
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
        bool hasNews = _counted.Take(state, sent) | _claimed.Take(state.claimStates);
        if (state.achievementScore > Server.achievementScore)
        {
            Server.achievementScore = state.achievementScore;
            Server.achievementNameplateTier = AchievementRanks.IndexOf(state.achievementScore);
            hasNews = true;
        }
        // An answer without news changes nothing, not even the time of the last one.
        if (hasNews)
        {
            Server.achievementLastSyncedAtTicks = Math.Max(
                Server.achievementLastSyncedAtTicks,
                state.lastSyncedAtTicks
            );
            SaveLoadDataManager.Instance.SaveAccountSoon();
        }
        RefreshFromSaveCache(emitEvents: false);
    }

    /// <summary>Forgets what was counted, because another account plays from now on.</summary>
    public void ForgetAccount()
    {
        _done.Clear();
        _counted.Forget();
    }

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        Game.Application.Paused += Leave;
        Game.Application.Quitting += Quit;
    }

    protected override void Destroyed()
    {
        Game.Application.Paused -= Leave;
        Game.Application.Quitting -= Quit;
        base.Destroyed();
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
}
