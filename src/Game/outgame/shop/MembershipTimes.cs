using Engine;
using OutGame.Backend;

/// <summary>
/// When each <see cref="Membership"/> ends, as the server last told it: in seconds since 1970, 0 for none.
/// </summary>
public sealed class MembershipTimes : IShopPart
{
    public const long ForEver = 253_402_300_799;

    /// <summary>
    /// The latest end that is shown as a date. A membership that ends later is shown as lasting for ever.
    /// </summary>
    const long LastDated = 1_999_999_999;

    const string Active = "active";

    readonly ReadCache<IapRestoreEntitlementsResponse> _told;

    /// <summary>By the server's names. Those that it hasn't told yet are missing.</summary>
    readonly Dictionary<string, long> _ends = [];

    public MembershipTimes() => _told = new(TimeSpan.FromSeconds(60)) { TakeOver = Take };

    public event Action? Changed;

    /// <summary>
    /// Whether the player has to watch advertisements. The server must have said that no membership removes them.
    /// </summary>
    public bool HasToWatch => _ends.TryGetValue(Membership.AdRemoval, out long end) && !IsActive(end);

    static long NowSeconds => DailyResetPolicy.NowUtcMs / 1000;

    public static bool IsActive(long expiresAt) => NowSeconds < expiresAt;

    public static bool IsForEver(long expiresAt) => expiresAt > LastDated;

    /// <summary>Compares dates, not hours: bought at any time of a day, 28 days are 28. 0 on the last one.</summary>
    public static int DaysLeft(long expiresAt) => (DayOf(expiresAt) - DayOf(NowSeconds)).Days;

    /// <summary>How long a membership still lasts, in words; empty for none.</summary>
    public static string InWords(long? expiresAt)
    {
        if (expiresAt is not { } end)
            return "";
        if (!IsActive(end))
            return Game.Of<Texts>().Get("membership.expired");
        if (IsForEver(end))
            return Game.Of<Texts>().Get("membership.for_ever");
        if (DaysLeft(end) is > 0 and var days)
            return Game.Of<Texts>().Format("time.left", new TimeLeft(days * DailyResetPolicy.DayMs));
        string last = DateTimeOffset.FromUnixTimeSeconds(end).UtcDateTime.ToString("d", Texts.Writing);
        return Game.Of<Texts>().Format("membership.ends", last);
    }

    /// <param name="membership">The server's name of it, as it stands in <see cref="Membership"/>.</param>
    public long EndOf(string membership) => _ends.GetValueOrDefault(membership);

    /// <inheritdoc cref="EndOf"/>
    public bool Has(string membership) => IsActive(EndOf(membership));

    /// <summary>Takes the ends of memberships. One without an end stays as it is.</summary>
    public void Take(IEnumerable<(string Membership, long? End)> told)
    {
        foreach ((string membership, long? end) in told)
            if (end is { } seconds)
                _ends[membership] = Math.Max(0, seconds);
        Changed.Tell("shop");
    }

    /// <summary>
    /// Begins a membership at once, before the server is asked. A second one replaces the end of the first.
    /// </summary>
    public void Buy(string product)
    {
        if (UserCurrencyManager.Rules.memberships.Find(one => one.product == product) is { } bought)
            Take([(bought.id, bought.days > 0 ? NowSeconds + bought.days * DailyResetPolicy.DayMs / 1000 : ForEver)]);
        UserCurrencyManager.Instance.RefreshCurrencyUI();
    }

    /// <param name="force">
    /// True when only a new question will do: one that is under way may have been sent before something was bought.
    /// </param>
    public Task Read(bool force = false) =>
        BackendClient.Ask(
            _told.GetAsync(
                static () => BackendClients.Iap.RestoreEntitlementsAsync(new(), CancellationToken.None),
                force,
                CancellationToken.None
            )
        );

    /// <summary>Reads the memberships after a cleared stage, for which the server may have given one.</summary>
    public void FollowClear(CampaignStageRoute route)
    {
        int stage = route is { chapterId: StageManager.FirstChapterId, difficulty: CampaignDifficulty.Normal }
            ? route.stageIndex + 1
            : int.MaxValue;
        if (UserCurrencyManager.Rules.memberships.Exists(one => one.fromStage > 0 && stage >= one.fromStage))
            Read(force: true).Watch("reading the memberships");
    }

    Task IShopPart.ReadForCamp(bool isForced) => Read(isForced);

    public void Forget()
    {
        _told.Invalidate();
        _ends.Clear();
        Changed.Tell("shop");
    }

    static DateTime DayOf(long seconds) => DateTimeOffset.FromUnixTimeSeconds(seconds).UtcDateTime.Date;

    void Take(IapRestoreEntitlementsResponse told)
    {
        Take(UserCurrencyManager.Rules.memberships.Select(one => (one.id, Latest(one.id))));
        UserCurrencyManager.Instance.RefreshCurrencyUI();

        long? Latest(string id) =>
            told
                .entitlements.Where(one => one.status == Active && one.entitlementId == id)
                .Select(static one => one.isPermanent ? ForEver : one.expiresAtEpochMs / 1000)
                .DefaultIfEmpty()
                .Max();
    }
}
