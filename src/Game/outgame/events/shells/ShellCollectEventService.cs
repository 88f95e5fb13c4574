using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The event of the shells: how it stands, the gift of the day, and what foes drop. What the player takes counts at
/// once. A run tells the server of its shells only when it ends, so until then they are added to the server's count.
/// </summary>
public sealed class ShellCollectEventService
{
    const int FallbackDailyBonusAmount = 300;
    const float FreshSeconds = 60;
    const string NetworkError = "NETWORK_ERROR",
        Coin = "eventCoin";

    double _cachedAt;

    /// <summary>Counts questions, gifts that were taken, and balances that other answers have told.</summary>
    long _generation,
        _giftGeneration,
        _externalGeneration;

    public static ShellCollectEventService Instance => Game.Own<ShellCollectEventService>();

    /// <summary>The last status, which all readers share. Null before the first answer.</summary>
    public StatusSnapshot? CachedStatus { get; private set; }

    /// <summary>
    /// The status as long as foes drop shells: not in the first lessons, nor when the day has brought all of them.
    /// </summary>
    public StatusSnapshot? Dropping =>
        !TutorialManager.IsTutorialStage
        && CachedStatus is { FromServer: true, EventActive: true } status
        && status.DailyDropCount < status.DailyDropCap
            ? status
            : null;

    public event Action<StatusSnapshot>? OnStatusChanged;

    static int Coins => ItemManager.Instance.GetItemCount(ItemIDType.EventCoin);
    static double Now => Game.Current.Clock.RealTime;
    static int Unsettled => RunSessionReportBuffer.GetUnsettledEventShellDropTotal();

    public static string BuildDailyBonusIdempotencyKey() => "shellDailyBonus:" + DailyResetPolicy.DayKey();

    public static string BuildMonsterDropIdempotencyKey(string lootObjectKey, long pickupSpawnSeq)
    {
        string source = string.IsNullOrWhiteSpace(lootObjectKey)
            ? string.Create(CultureInfo.InvariantCulture, $"seq:{pickupSpawnSeq}")
            : lootObjectKey;
        return "shellDrop:" + StableHash.Of(source).ToString("x", CultureInfo.InvariantCulture);
    }

    public bool IsMonsterDropActive() => Dropping is not null;

    public int GetDailyBonusPreviewAmount() =>
        CachedStatus is { DailyBonusAmount: >= 1 } status ? status.DailyBonusAmount : FallbackDailyBonusAmount;

    public void InvalidateStatusCache() => CachedStatus = null;

    /// <summary>When the server can't be reached, the answer is that no event runs.</summary>
    public async Task<StatusSnapshot> GetStatusAsync(CancellationToken ct, bool forceRefresh)
    {
        ct.ThrowIfCancellationRequested();
        if (!forceRefresh && CachedStatus is { FromServer: true } known && Now < _cachedAt + FreshSeconds)
            return known;
        // In the camp all runs are settled, so the server's count is right, unless a run may still go on.
        bool isServerRight = forceRefresh && !RunSessionReportBuffer.HasAnyActive && StageManager.Instance.IsInCampMode;
        if (forceRefresh && Unsettled > 0)
            await FlushReports(ct);
        long asked = ++_generation;
        ServerAnswer<EventShellStatusResponse> answer = await BackendClient.Ask(
            BackendClients.EventShell.GetStatusAsync(ct)
        );
        // The answer doesn't know of a gift that was taken after the question. The claim has an answer of its own.
        if (asked < _giftGeneration && CachedStatus is { } newer)
            return newer;
        if (answer.Granted is not { } granted)
        {
            StatusSnapshot unknown = Inactive();
            Keep(unknown, balance: null);
            return unknown;
        }
        StatusSnapshot told = Map(granted, mergesUnsettled: !isServerRight);
        if (asked < _externalGeneration)
            told.OwnedShellCount = Coins;
        Keep(told, told.OwnedShellCount);
        return told;
    }

    /// <summary>
    /// Takes the gift of the day. It counts at once, and is taken back when the server doesn't give it.
    /// </summary>
    public async Task<ClaimResult> ClaimDailyBonusAsync(CancellationToken ct)
    {
        ct.ThrowIfCancellationRequested();
        int expected = CachedStatus is { FromServer: true, EventActive: true, DailyBonusClaimable: true }
            ? GetDailyBonusPreviewAmount()
            : 0;
        if (expected > 0)
        {
            _giftGeneration = ++_generation;
            Change(expected, drops: 0, isClaimable: false);
        }
        ServerAnswer<EventShellClaimDailyBonusResponse> answer = await BackendClient.Ask(
            BackendClients.EventShell.ClaimDailyBonusAsync(
                new() { idempotencyKey = BuildDailyBonusIdempotencyKey() },
                ct
            )
        );
        if (answer.Granted is { } granted)
        {
            StatusSnapshot told = Map(granted, mergesUnsettled: true);
            Keep(told, told.OwnedShellCount);
            return granted.idempotent
                ? new(success: true, grantedAmount: 0, "ERR_ALREADY_CLAIMED_TODAY", told)
                : new(success: true, Math.Max(0, granted.grantedAmount), errorMessage: null, told);
        }
        string refused = answer.Refused switch
        {
            null => NetworkError,
            "" => "claim_failed",
            var reason => reason,
        };
        // Takes back only the gift, since other shells may have come meanwhile.
        if (expected > 0)
            Change(-expected, drops: 0, isClaimable: true);
        // A refusal says how the event stands, too.
        if (answer.Said is { } said)
            Keep(Map(said, mergesUnsettled: true), Balance(said.eventCoin));
        return new(success: false, grantedAmount: 0, refused, CachedStatus ?? Inactive());
    }

    /// <summary>Counts a foe's shells: in the run's report, or without one by asking the server.</summary>
    /// <returns>False when they don't count.</returns>
    public async Task<bool> GrantMonsterDropAsync(int amount, string idempotencyKey, CancellationToken ct)
    {
        if (amount < 1 || string.IsNullOrWhiteSpace(idempotencyKey) || Dropping is not { } status)
            return false;
        ct.ThrowIfCancellationRequested();
        int room = Math.Min(amount, status.DailyDropCap - status.DailyDropCount);
        if (BackendFeatureFlags.UseEventShellDropClientBuffer && BackendFeatureFlags.IsRunSessionReportReady)
        {
            SaveLoadDataManager.Instance.OpenRunSessionReportBufferIfNeeded("ShellDropGrant");
            if (RunSessionReportBuffer.HasAnyActive)
                return TryReport(room, idempotencyKey);
        }
        Change(room, room);
        ServerAnswer<EventShellGrantMonsterDropResponse> answer = await BackendClient.Ask(
            BackendClients.EventShell.GrantMonsterDropAsync(
                new() { idempotencyKey = idempotencyKey, amount = room },
                ct
            )
        );
        if (answer.Said is { } said && (said.ok || said.idempotent))
        {
            StatusSnapshot told = Map(said, mergesUnsettled: true);
            Keep(told, told.OwnedShellCount);
            return said.grantedAmount >= 1 || said.idempotent;
        }
        Change(-room, -room);
        return false;
    }

    /// <summary>
    /// Takes a balance that another answer has told. It beats every status that was asked for before.
    /// </summary>
    public void ApplyExternalEventCoinBalance(int eventCoin)
    {
        if (eventCoin < 0)
            return;
        _externalGeneration = ++_generation;
        if (CachedStatus is { } status)
        {
            status.OwnedShellCount = eventCoin;
            _cachedAt = Now;
        }
        Mirror(eventCoin);
        Tell();
    }

    /// <summary>The server has counted the shells of one run. Those of a later run are still to be added.</summary>
    public void ApplySessionReportShellSettlement(int eventCoin, int shellDailyDropCount, int shellDailyDropCap)
    {
        int? owned = eventCoin >= 0 ? Balance(eventCoin) : null;
        if (CachedStatus is { } status)
        {
            if (shellDailyDropCap > 0)
                status.DailyDropCap = shellDailyDropCap;
            if (shellDailyDropCount > 0)
                status.DailyDropCount = Math.Min(shellDailyDropCount + Unsettled, Math.Max(1, status.DailyDropCap));
            status.OwnedShellCount = owned ?? status.OwnedShellCount;
            _cachedAt = Now;
        }
        if (owned is { } coins)
            Mirror(coins);
        Tell();
    }

    bool TryReport(int amount, string idempotencyKey)
    {
        // When the run was begun on another machine, that one's report has its own shells.
        List<string> counted = SaveLoadDataManager.Instance.ActiveRun.countedDrops;
        if (counted.Contains(idempotencyKey))
            return false;
        int accepted = RunSessionReportBuffer.AddEventShellDrop(amount, idempotencyKey);
        if (accepted < 1)
            return false;
        counted.Add(idempotencyKey);
        Change(accepted, accepted);
        return true;
    }

    static StatusSnapshot Inactive() => new() { OwnedShellCount = Coins };

    StatusSnapshot Map(EventShellStatusResponse answer, bool mergesUnsettled)
    {
        var told = new StatusSnapshot
        {
            EventActive = answer.eventActive,
            DailyBonusClaimable = answer.dailyBonusClaimable,
            FromServer = true,
            DailyBonusAmount = Math.Max(0, answer.dailyBonusAmount),
            DailyDropCount = Math.Max(0, answer.dailyDropCount),
            DailyDropCap = Math.Max(0, answer.dailyDropCap),
            OwnedShellCount = Balance(answer.eventCoin),
            MonsterDropWeight = answer.eventActive ? Math.Max(0, answer.monsterDropWeight) : 0,
            MonsterEmptyWeight = answer.eventActive ? Math.Max(0, answer.monsterEmptyWeight) : 0,
            PopupEndsAtUtc =
                answer.popupEndsAtUtcMs >= 1
                    ? DateTimeOffset.FromUnixTimeMilliseconds(answer.popupEndsAtUtcMs).UtcDateTime
                    : DateTime.MinValue,
        };
        if (!mergesUnsettled || Unsettled is not (>= 1 and var unsettled))
            return told;
        // Some shells that the server hasn't heard of may be yesterday's, so the shown number stays where it can.
        int most = Math.Min(Math.Max(1, told.DailyDropCap), told.DailyDropCount + unsettled);
        told.DailyDropCount = Math.Clamp(
            CachedStatus is { FromServer: true } known ? known.DailyDropCount : most,
            told.DailyDropCount,
            Math.Max(told.DailyDropCount, most)
        );
        return told;
    }

    /// <summary>
    /// Adds changes that the server doesn't know yet. When it may know one already, our own count stays until it
    /// answers.
    /// </summary>
    static int Balance(int told) => UntoldChanges.Unanswered.Contains(Coin) ? Coins : UntoldChanges.AddTo(told, Coin);

    /// <summary>Changes the counts by so much, since other changes may have come meanwhile.</summary>
    void Change(int coins, int drops, bool? isClaimable = null)
    {
        if (CachedStatus is not { } status)
            return;
        status.OwnedShellCount = Math.Max(0, status.OwnedShellCount + coins);
        status.DailyDropCount = Math.Clamp(status.DailyDropCount + drops, 0, Math.Max(1, status.DailyDropCap));
        status.DailyBonusClaimable = isClaimable ?? status.DailyBonusClaimable;
        Mirror(Math.Max(0, Coins + coins));
        Tell();
    }

    void Keep(StatusSnapshot told, int? balance)
    {
        CachedStatus = told;
        _cachedAt = Now;
        if (balance is { } coins)
            Mirror(coins);
        Tell();
    }

    static void Mirror(int coins) => SaveLoadDataManager.Instance.ApplyEventCoinLocalBalance(coins, save: true);

    void Tell()
    {
        Enemy.EnableLootOnEnemyDeath = IsMonsterDropActive();
        if (CachedStatus is { } status)
            OnStatusChanged.Tell(status, "events");
    }

    /// <summary>
    /// Sends the reports of runs, so that the server knows all shells before it is asked for their number.
    /// </summary>
    static async Task FlushReports(CancellationToken ct)
    {
        const double PatienceSeconds = 2.5,
            PauseSeconds = 0.15;
        if (AuthRuntimeContext.Uid is not { Length: > 0 } uid)
            return;
        RunSessionReportDispatcher.DispatchPending(uid);
        Clock clock = Game.Current.Clock;
        double end = clock.RealTime + PatienceSeconds;
        while (clock.RealTime < end)
        {
            // The shells of a run that may still go on aren't sent yet.
            if (!RunSessionReportBuffer.HasPendingShells(uid))
                return;
            await Task.Delay(TimeSpan.FromSeconds(PauseSeconds), clock, ct);
        }
        Log.Warning($"[ShellCollectEventService] unsettled shell flush timeout after={Unsettled}");
    }

    public sealed class StatusSnapshot
    {
        public bool EventActive { get; init; }
        public bool DailyBonusClaimable { get; set; }
        public int DailyBonusAmount { get; init; }
        public int DailyDropCount { get; set; }
        public int DailyDropCap { get; set; }
        public int OwnedShellCount { get; set; }
        public int MonsterDropWeight { get; init; }
        public int MonsterEmptyWeight { get; init; }

        /// <summary>The smallest possible time when the event has no end.</summary>
        public DateTime PopupEndsAtUtc { get; init; } = DateTime.MinValue;

        /// <summary>The end in milliseconds since 1970; 0 for no end.</summary>
        public long EndsAtMs =>
            PopupEndsAtUtc == DateTime.MinValue
                ? 0
                : new DateTimeOffset(PopupEndsAtUtc, TimeSpan.Zero).ToUnixTimeMilliseconds();

        /// <summary>False when the server couldn't be asked. Then no event runs.</summary>
        public bool FromServer { get; init; }
    }

    /// <param name="errorMessage">A code. A gift that was claimed before is a success with a code.</param>
    public readonly record struct ClaimResult(
        bool success,
        int grantedAmount,
        string? errorMessage,
        StatusSnapshot status
    );
}
