using Engine;
using OutGame.Auth;
using OutGame.Backend;
using static DailyQuestService;

/// <summary>
/// The daily quests. The server chooses them each day and pays the rewards. The player's progress is counted here, as
/// soon as today's quests are known. Whoever has claimed enough of them opens a chest, which is called the milestone in
/// names that others use.
/// </summary>
public sealed partial class DailyQuestManager : Singleton<DailyQuestManager>, IForgetsAccount
{
    /// <summary>
    /// The time between two checks whether the day has ended, or whether today's quests are still missing. Without
    /// them, nothing that the player does counts.
    /// </summary>
    const float LookSeconds = 60;

    /// <summary>
    /// The next check comes this soon while nobody plays yet, and after each answer: the server's midnight may be a
    /// moment later than here.
    /// </summary>
    const float SoonSeconds = 1;

    readonly QuestDay _day = new();
    readonly QuestSaving _saving;
    readonly OnceMore _reading;

    /// <summary>Progress that the server has granted while today's quests weren't known.</summary>
    List<DeferredConfirmedProgress> _deferred = [];

    /// <summary>Whether the server must be asked for the quests, and again until it has answered.</summary>
    bool _isStateWanted = true;

    /// <summary>The real time of the next check.</summary>
    double _lookAt;

    public DailyQuestManager()
    {
        _saving = new(_day);
        _reading = new(Read);
    }

    /// <summary>Raised with the quest, its progress and its target.</summary>
    public event Action<string, int, int>? OnQuestProgressChanged;
    public event Action<string>? OnQuestCompleted,
        OnQuestClaimed;

    /// <summary>Raised with the number of quests whose reward was claimed.</summary>
    public event Action<int>? OnMilestoneProgressChanged;
    public event Action? OnServerStateRefreshed;

    public DailyQuestConfig Config => field ??= Game.Of<Content>().Get<DailyQuestConfig>(DailyQuestConfig.ResourceName);

    public IReadOnlyList<string> SelectedQuests => _day.Selected;
    public IReadOnlyDictionary<string, int> QuestProgress => _day.Progress;
    public IReadOnlyCollection<string> ClaimedQuests => _day.Claimed;
    public bool MilestoneClaimed => _day.IsMilestoneClaimed;

    /// <inheritdoc cref="QuestDay.Id"/>
    public string CurrentDailyId => _day.Id;

    /// <summary>Whether today's quests are known. Before that, nothing that the player does counts.</summary>
    public bool IsInitialized => _day.Selected.Count > 0;

    /// <summary>The player for whom the server is asked; empty while nobody is signed in.</summary>
    public static string CaptureAuthenticatedUid() => AuthRuntimeContext.Uid;

    public bool IsServerStateStaleForToday() =>
        CurrentDailyId.Length > 0 && CurrentDailyId != DailyQuestClientTime.GetAuthoritativeLocalDateString();

    public int GetQuestProgress(string questId) => _day.Progress.GetValueOrDefault(questId);

    public bool IsQuestCompleted(string questId) =>
        Config.GetQuestById(questId) is { } quest && GetQuestProgress(questId) >= quest.targetValue;

    // Answers of the server.

    /// <summary>Reads today's quests from the server, and applies the answer.</summary>
    public Task SyncAsync()
    {
        _isStateWanted = true;
        return _reading.Ask();
    }

    public void RequestServerStateRefreshAsync()
    {
        if (!_reading.IsUnderWay)
            SyncAsync().Watch("reading the quests");
    }

    /// <summary>
    /// Applies an answer of the server. Within a day it never lowers the progress, since the server may not know yet of
    /// all that was done here.
    /// </summary>
    public void InitializeWithServerState(DailyQuestStatus? status)
    {
        if (status is not { currentDate.Length: > 0, selectedQuests.Count: > 0 })
        {
            Log.Warning("[DailyQuest] an answer without quests changes nothing");
            return;
        }
        if (CurrentDailyId != status.currentDate)
        {
            // The question was asked before midnight, so the answer is about yesterday.
            if (CurrentDailyId == DailyQuestClientTime.GetAuthoritativeLocalDateString())
                return;
            _day.Begin(status.currentDate);
        }
        _day.Take(status);
        _previews = new(status.milestoneRewardPreview, status.questRewardPreviews);
        _isStateWanted = false;
        _saving.HasNews = true;
        _lookAt = Clock.RealTime + SoonSeconds;
        OnServerStateRefreshed.Tell("quests");
        ApplyDeferred();
    }

    /// <summary>
    /// Forgets the quests, since another account plays from now on. Progress that still waits for them names its
    /// player.
    /// </summary>
    public void ForgetAccount()
    {
        _day.Begin("");
        _isStateWanted = true;
        _saving.HasNews = false;
        _lookAt = 0;
    }

    /// <summary>Asks again for quests that could not be read, now that the hero is back in the camp.</summary>
    public void ReachCamp() => _lookAt = 0;

    // Progress.

    /// <summary>
    /// Counts something that the player has done. Before the server has told today's quests nothing counts, since it
    /// alone knows the day. Only what it has granted itself waits for them: <see cref="ReportConfirmedProgress"/>.
    /// </summary>
    public void ReportProgress(DailyQuestType questType, int amount)
    {
        if (FindToday(questType) is not { } quest || _day.Claimed.Contains(quest.questId))
            return;
        int before = GetQuestProgress(quest.questId),
            now = (int)Math.Min((long)before + amount, quest.targetValue);
        _day.Progress[quest.questId] = now;
        // The server hears of a run in its report, and of all else by the claim.
        if (IsInReportedRun)
        {
            RunSessionReportBuffer.AddQuestProgress(quest.questId, amount, CurrentDailyId);
            RunSessionReportBuffer.PersistNow();
        }
        _saving.HasNews |= now != before;
        OnQuestProgressChanged.Tell(quest.questId, now, quest.targetValue, "quests");
        if (now >= quest.targetValue)
            OnQuestCompleted.Tell(quest.questId, "quests");
    }

    /// <summary>Saves the progress at once. The server hears of it by a run's report, or by the claim.</summary>
    public Task FlushPendingProgressAsync()
    {
        _saving.SaveNews();
        return Task.CompletedTask;
    }

    /// <summary>
    /// Counts something that the server has granted. If today's quests aren't known yet, it is counted later.
    /// </summary>
    /// <param name="requestUid">The player who had asked for it.</param>
    public void ReportConfirmedProgress(DailyQuestType questType, int amount, string requestUid)
    {
        if (amount <= 0)
            return;
        if (requestUid.Length == 0 || requestUid != AuthRuntimeContext.Uid)
        {
            Log.Warning($"[DailyQuest] {questType} of another account doesn't count");
            return;
        }
        if (IsInitialized && !IsServerStateStaleForToday())
        {
            ReportProgress(questType, amount);
            return;
        }
        _deferred.Add(new(questType, amount, DailyQuestClientTime.GetAuthoritativeLocalDateString(), requestUid));
        RequestServerStateRefreshAsync();
    }

    protected override void Created()
    {
        base.Created();
        if (!IsAlive)
            return;
        Game.Application.Paused += _saving.SaveNews;
        Game.Application.Resumed += Look;
        Game.Application.FocusGained += Look;
        Game.Application.Quitting += _saving.Quit;
    }

    protected override void Started() => EventManager.Instance.OnEnemyDied += CountKill;

    protected override void Update()
    {
        if (Clock.IsRealOver(_lookAt))
            Look();
    }

    /// <summary>Saves once per step, however much has happened in it.</summary>
    protected override void LateUpdate() => _saving.SaveNews();

    protected override void Destroyed()
    {
        EventManager.Instance.OnEnemyDied -= CountKill;
        Game.Application.Paused -= _saving.SaveNews;
        Game.Application.Resumed -= Look;
        Game.Application.FocusGained -= Look;
        Game.Application.Quitting -= _saving.Quit;
        base.Destroyed();
    }

    /// <summary>Whether the player is in the game. On the title there are no quests.</summary>
    static bool IsPlaying =>
        GameManager.Instance.CurrentState > GameManager.GameState.Title && AuthRuntimeContext.Instance.HasSession;

    /// <summary>
    /// Whether the hero is in a run that is reported to the server. A run that the player could resume from the camp
    /// isn't reported yet.
    /// </summary>
    static bool IsInReportedRun =>
        BackendFeatureFlags.UseQuestProgressSettlementOnly
        && SaveLoadDataManager.Instance.ActiveRun.runInProgress
        && RunSessionReportBuffer.HasAnyActive;

    async Task Read()
    {
        if (await GetDailyQuestStatusAsync(forceRefresh: true) is { } status)
            InitializeWithServerState(status);
    }

    void CountKill(Enemy enemy)
    {
        ReportProgress(DailyQuestType.KillMonster, 1);
        if (enemy.enemyType == EnemyType.GoldenGhoul)
            ReportProgress(DailyQuestType.KillGoldenGhoul, 1);
    }

    /// <summary>Today's quest of that kind.</summary>
    DailyQuestData? FindToday(DailyQuestType questType)
    {
        foreach (string id in _day.Selected)
            if (Config.GetQuestById(id) is { } quest && quest.questType == questType)
                return quest;
        return null;
    }

    /// <summary>Checks whether the server's day has ended, and asks for new quests if they are needed.</summary>
    void Look()
    {
        _lookAt = Clock.RealTime + SoonSeconds;
        if (!IsPlaying)
            return;
        if (IsInitialized && IsServerStateStaleForToday())
        {
            _day.Clear();
            _isStateWanted = true;
        }
        if (_isStateWanted)
            RequestServerStateRefreshAsync();
        _lookAt =
            Clock.RealTime + Math.Min(LookSeconds, DailyQuestClientTime.GetSecondsUntilNextAuthoritativeMidnight());
    }

    void ApplyDeferred()
    {
        List<DeferredConfirmedProgress> waiting = _deferred;
        _deferred = [];
        foreach (DeferredConfirmedProgress done in waiting)
            if (done.uid != AuthRuntimeContext.Uid || string.CompareOrdinal(done.dayKey, CurrentDailyId) < 0)
                Log.Warning($"[DailyQuest] {done.questType} of {done.dayKey} doesn't count any more");
            else if (done.dayKey == CurrentDailyId)
                ReportProgress(done.questType, done.amount);
            else
                _deferred.Add(done);
    }

    /// <param name="dayKey">The day on which the progress was granted.</param>
    /// <param name="uid">The player to whom it was granted.</param>
    public readonly record struct DeferredConfirmedProgress(
        DailyQuestType questType,
        int amount,
        string dayKey,
        string uid
    );
}
