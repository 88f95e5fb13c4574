using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The shell event: its state, the gift of the day, and the shells that foes drop. What the player takes is shown at
/// once. The server hears of a run's shells only when the run ends, so until then they are added to the server's count.
/// </summary>
public sealed class ShellCollectEventService
{
    const int FallbackDailyBonusAmount = 300;
    const float FreshSeconds = 60;
    const string NetworkError = "NETWORK_ERROR",
        Coin = "eventCoin";

    double _cachedAt;

    /// <summary>
    /// Numbers requests for the status together with the events below. An answer whose request has a lower number than
    /// an event doesn't know of it yet.
    /// </summary>
    long _generation;

    /// <summary>The number of the last gift that was taken.</summary>
    long _giftGeneration;

    /// <summary>The number of the last balance that came with another answer.</summary>
    long _externalGeneration;

    public static ShellCollectEventService Instance => Game.Own<ShellCollectEventService>();

    /// <summary>The last status, which all readers share. Null before the first answer.</summary>
    public StatusSnapshot? CachedStatus { get; private set; }

    /// <summary>The status while foes drop shells; null in the tutorial, and when the day's limit is reached.</summary>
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

    /// <summary>When the server can't be reached, the status says that the event isn't active.</summary>
    public async Task<StatusSnapshot> GetStatusAsync(CancellationToken ct, bool forceRefresh)
    {
        ct.ThrowIfCancellationRequested();
        if (!forceRefresh && CachedStatus is { FromServer: true } known && Now < _cachedAt + FreshSeconds)
            return known;
        // In the camp all runs are settled, so the server's count is complete, unless a run can still be continued.
        bool isServerRight = forceRefresh && !RunSessionReportBuffer.HasAnyActive && StageManager.Instance.IsInCampMode;
        if (forceRefresh && Unsettled > 0)
            await FlushReports(ct);
        long asked = ++_generation;
        ServerAnswer<EventShellStatusResponse> answer = await BackendClient.Ask(
            BackendClients.EventShell.GetStatusAsync(ct)
        );
        // The answer doesn't know of a gift that was taken after the request. The claim gets an answer of its own.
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
        // A refusal has the status of the event, too.
        if (answer.Said is { } said)
            Keep(Map(said, mergesUnsettled: true), Balance(said.eventCoin));
        return new(success: false, grantedAmount: 0, refused, CachedStatus ?? Inactive());
    }

    /// <summary>Counts shells that a foe has dropped, in the run's report or else with the server at once.</summary>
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
    /// Takes a balance that came with another answer. A status that was requested before doesn't change it.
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

    /// <summary>Called when the server has counted the shells of a run. Those of a later run are added again.</summary>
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
        // When the run was begun on another machine, the shells from there are part of that machine's report.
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
        // Some of the unsettled shells may be yesterday's, so the number that is shown stays if it is possible at all.
        int most = Math.Min(Math.Max(1, told.DailyDropCap), told.DailyDropCount + unsettled);
        told.DailyDropCount = Math.Clamp(
            CachedStatus is { FromServer: true } known ? known.DailyDropCount : most,
            told.DailyDropCount,
            Math.Max(told.DailyDropCount, most)
        );
        return told;
    }

    /// <summary>
    /// Adds the changes that the server hasn't heard of. As long as it isn't certain whether it has heard of one, our
    /// own count stays.
    /// </summary>
    static int Balance(int told) => UntoldChanges.Unanswered.Contains(Coin) ? Coins : UntoldChanges.AddTo(told, Coin);

    /// <summary>
    /// Changes the counts by a difference, because other changes may come before this one is confirmed.
    /// </summary>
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
            // The shells of a run that can still be continued aren't sent yet, so nothing waits for them.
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
