using Engine;
using OutGame.Backend;

/// <summary>
/// The shell event: its state, the gift of the day, and the shells that foes drop. What the player takes is shown at
/// once. The server hears of a run's shells only when the run ends, so until then they are added to the server's count.
/// </summary>
public sealed partial class ShellCollectEventService
{
    /// <summary>The error of a claim without an answer.</summary>
    internal const string NetworkError = "NETWORK_ERROR";

    const int FallbackDailyBonusAmount = 300;
    const string Coin = "eventCoin";

    static readonly TimeSpan _lifetime = TimeSpan.FromSeconds(60);

    readonly ReadCache<StatusSnapshot> _status;

    public ShellCollectEventService() => _status = new(_lifetime) { TakeOver = Show };

    public static ShellCollectEventService Instance => Game.Own<ShellCollectEventService>();

    /// <summary>
    /// What the server has last told, with what the player has taken since. All readers share it. Null before the first
    /// answer.
    /// </summary>
    public StatusSnapshot? CachedStatus => _status.Last();

    /// <summary>Before the first answer, it says that no event runs.</summary>
    public StatusSnapshot KnownStatus => CachedStatus ?? new() { OwnedShellCount = Coins };

    public event Action<StatusSnapshot>? OnStatusChanged;

    static int Coins => ItemManager.Instance.GetItemCount(ItemIDType.EventCoin);

    public static string BuildDailyBonusIdempotencyKey() => "shellDailyBonus:" + DailyResetPolicy.DayKey();

    public int GetDailyBonusPreviewAmount() =>
        CachedStatus is { DailyBonusAmount: >= 1 } status ? status.DailyBonusAmount : FallbackDailyBonusAmount;

    public void InvalidateStatusCache() => _status.Invalidate();

    /// <summary>When the server can't be reached, the status says that the event isn't active.</summary>
    public async Task<StatusSnapshot> GetStatusAsync(CancellationToken ct, bool forceRefresh)
    {
        ct.ThrowIfCancellationRequested();
        return (await BackendClient.Ask(Read(forceRefresh, ct))).Granted ?? new() { OwnedShellCount = Coins };
    }

    /// <summary>
    /// Reads the status for a caller who tells failures himself: he gets the server's answer, or the exception.
    /// </summary>
    public async Task<StatusSnapshot> Read(bool force, CancellationToken ct)
    {
        // In the camp all runs are settled, so the server's count is complete, unless a run can still be continued.
        bool isServerRight = force && !RunSessionReportBuffer.HasAnyActive && StageManager.Instance.IsInCampMode;
        if (force && Unsettled > 0)
            await FlushReports(ct);
        return await _status.GetAsync(Ask, force, ct);

        async Task<StatusSnapshot> Ask()
        {
            EventShellStatusResponse told = await BackendClients.EventShell.GetStatusAsync(CancellationToken.None);
            return told.ok
                ? Map(told, mergesUnsettled: !isServerRight)
                : throw new BackendApiException("eventShellGetStatus", 200, told.error, null, null, null);
        }
    }

    /// <summary>
    /// Takes the gift of the day. It counts at once, and is taken back when the server doesn't give it.
    /// </summary>
    public async Task<ClaimResult> ClaimDailyBonusAsync(CancellationToken ct)
    {
        ct.ThrowIfCancellationRequested();
        int expected = CachedStatus is { EventActive: true, DailyBonusClaimable: true }
            ? GetDailyBonusPreviewAmount()
            : 0;
        if (expected > 0)
            ChangeGift(expected, isClaimable: false);
        ServerAnswer<EventShellClaimDailyBonusResponse> answer = await BackendClient.Ask(
            BackendClients.EventShell.ClaimDailyBonusAsync(
                new() { idempotencyKey = BuildDailyBonusIdempotencyKey() },
                ct
            )
        );
        if (answer.Granted is { } granted)
        {
            StatusSnapshot told = Map(granted, mergesUnsettled: true);
            _status.Update(told);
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
            ChangeGift(-expected, isClaimable: true);
        // A refusal has the status of the event, too.
        if (answer.Said is { } said)
            _status.Update(Map(said, mergesUnsettled: true));
        return new(success: false, grantedAmount: 0, refused, KnownStatus);
    }

    /// <summary>
    /// Takes a balance that came with another answer. A status that is still on its way may be older, so it is asked
    /// for again.
    /// </summary>
    public void ApplyExternalEventCoinBalance(int eventCoin)
    {
        if (eventCoin < 0)
            return;
        _status.Expire();
        if (CachedStatus is { } status)
            status.OwnedShellCount = eventCoin;
        Mirror(eventCoin);
        Tell();
    }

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
            CachedStatus?.DailyDropCount ?? most,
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
    void Change(int coins, int drops)
    {
        if (CachedStatus is not { } status)
            return;
        status.OwnedShellCount = Math.Max(0, Coins + coins);
        status.DailyDropCount = Math.Clamp(status.DailyDropCount + drops, 0, Math.Max(1, status.DailyDropCap));
        Show(status);
    }

    /// <summary>
    /// Changes the gift of the day together with the shells that it brings. The server hears of it later, so whoever
    /// waits for its answer gets this status.
    /// </summary>
    void ChangeGift(int coins, bool isClaimable)
    {
        if (CachedStatus is not { } status)
            return;
        status.OwnedShellCount = Math.Max(0, Coins + coins);
        status.DailyBonusClaimable = isClaimable;
        _status.Update(status);
    }

    void Show(StatusSnapshot status)
    {
        Mirror(status.OwnedShellCount);
        Tell();
    }

    static void Mirror(int coins) => SaveLoadDataManager.Instance.ApplyEventCoinLocalBalance(coins, save: true);

    void Tell()
    {
        Enemy.EnableLootOnEnemyDeath = IsMonsterDropActive();
        if (CachedStatus is { } status)
            OnStatusChanged.Tell(status, "events");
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

        /// <summary>The server's last answer may be older than the end of the event.</summary>
        public bool IsRunning => EventActive && (EndsAtMs < 1 || DailyResetPolicy.NowUtcMs < EndsAtMs);

        /// <summary>False for the answer to a caller when the server is silent. Such a status isn't kept.</summary>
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
