using Engine;
using OutGame.Backend;

/// <summary>When each membership ends, as the server last told it: in seconds since 1970, 0 for none.</summary>
public sealed class MembershipTimes
{
    public const long ForEver = 253_402_300_799;

    /// <summary>
    /// The latest end that is shown as a date. A membership that ends later is shown as lasting for ever.
    /// </summary>
    const long LastDated = 1_999_999_999;

    const string Active = "active";

    readonly ShopManager _shop;
    readonly ReadCache<IapRestoreEntitlementsResponse> _told;
    bool _isKnown;

    public MembershipTimes(ShopManager shop)
    {
        _shop = shop;
        _told = new(TimeSpan.FromSeconds(60)) { TakeOver = Take };
    }

    public long AdRemoval { get; private set; }
    public long Fullness { get; private set; }
    public long GoldenGoblin { get; private set; }
    public long Mining { get; private set; }

    /// <summary>
    /// Whether the player has to watch advertisements. The server must have said that no membership removes them.
    /// </summary>
    public bool HasToWatch => _isKnown && !IsActive(AdRemoval);

    static long NowSeconds => DailyResetPolicy.NowUtcMs / 1000;

    public static bool IsActive(long expiresAt) => NowSeconds < expiresAt;

    public static bool IsForEver(long expiresAt) => expiresAt > LastDated;

    /// <summary>Compares dates, not hours: bought at any time of a day, 28 days are 28. 0 on the last one.</summary>
    public static int DaysLeft(long expiresAt) => (DayOf(expiresAt) - DayOf(NowSeconds)).Days;

    /// <summary>Takes the ends of memberships. One that isn't given stays as it is.</summary>
    public void Take(long? adRemoval, long? fullness, long? goldenGoblin, long? mining)
    {
        if (adRemoval is { } ads)
        {
            AdRemoval = Math.Max(0, ads);
            _isKnown = true;
        }
        if (fullness is { } full)
            Fullness = Math.Max(0, full);
        if (goldenGoblin is { } goblin)
            GoldenGoblin = Math.Max(0, goblin);
        if (mining is { } mine)
            Mining = Math.Max(0, mine);
        _shop.TellRefreshed();
    }

    /// <summary>
    /// Begins a membership at once, before the server is asked. A second one replaces the end of the first.
    /// </summary>
    public void Buy(string product)
    {
        if (UserCurrencyManager.Rules.memberships.Find(one => one.product == product) is { } bought)
        {
            long end = bought.days > 0 ? NowSeconds + bought.days * DailyResetPolicy.DayMs / 1000 : ForEver;
            Take(Of(Membership.AdRemoval), Of(Membership.Fullness), Of(Membership.GoldenGoblin), Of(Membership.Mining));

            long? Of(string id) => id == bought.id ? end : null;
        }
        UserCurrencyManager.Instance.RefreshCurrencyUI();
    }

    /// <param name="force">
    /// True when only a new question will do: one that is under way may have been sent before something was bought.
    /// </param>
    public Task Read(bool force) =>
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

    /// <summary>
    /// Forgets everything, since another account plays from now on. Its memberships are asked for anew.
    /// </summary>
    public void Forget()
    {
        _told.Invalidate();
        AdRemoval = 0;
        _isKnown = false;
        Take(adRemoval: null, fullness: 0, goldenGoblin: 0, mining: 0);
    }

    static DateTime DayOf(long seconds) => DateTimeOffset.FromUnixTimeSeconds(seconds).UtcDateTime.Date;

    void Take(IapRestoreEntitlementsResponse told)
    {
        Take(
            EndOf(Membership.AdRemoval),
            EndOf(Membership.Fullness),
            EndOf(Membership.GoldenGoblin),
            EndOf(Membership.Mining)
        );
        UserCurrencyManager.Instance.RefreshCurrencyUI();

        long EndOf(string id) =>
            told
                .entitlements.Where(one => one.status == Active && one.entitlementId == id)
                .Select(static one => one.isPermanent ? ForEver : one.expiresAtEpochMs / 1000)
                .DefaultIfEmpty()
                .Max();
    }
}
