using Engine;
using OutGame.IAP;

/// <summary>
/// The supply of the day, tickets for gems, and packages that can be bought again each day, week or month.
/// </summary>
public sealed class PackagePage : Component
{
    /// <summary>Each has a ground of its own in package-card.xml, in the same order.</summary>
    public static readonly IReadOnlyList<Round> Rounds =
    [
        new(StorePackage.Daily, static now => DailyResetPolicy.NextResetAt(now, GameDays.ShopHour)),
        new(StorePackage.Weekly, static now => ShopRound.Week(now).EndMs),
        new(StorePackage.Monthly, static now => ShopRound.Month(now).EndMs),
    ];

    public required Box cards;
    public required Template card;

    readonly List<PackageCard> _cards = [];

    /// <summary>The round of each card that is shown, as its place in <see cref="Rounds"/>.</summary>
    readonly List<int> _rounds = [];

    /// <summary>The seconds that were written last, by round.</summary>
    readonly long?[] _shown = new long?[Rounds.Count];

    StoreChanges Changes => field ??= new(Show);

    protected override void Enabled()
    {
        Changes.Listen();
        Show();
        Ask();
    }

    protected override void Disabled() => Changes.Leave();

    protected override void Update()
    {
        if (_rounds.Count == 0)
            return;
        long now = DailyResetPolicy.NowUtcMs;
        for (int round = 0; round < Rounds.Count; round++)
        {
            long left = Rounds[round].SecondsLeft(now);
            if (left == _shown[round])
                continue;
            bool isNewRound = left > _shown[round];
            if (isNewRound)
                Ask();
            _shown[round] = left;
            for (int i = 0; i < _rounds.Count; i++)
                if (_rounds[i] == round)
                    _cards[i].left.Show("shop.new_in", Written(left));
        }
    }

    /// <summary>What was sold out may be for sale again, and only the server says so.</summary>
    static void Ask() =>
        ShopManager.Instance.Packages.Read(isForced: false).Watch("reading what is left of the packages");

    /// <summary>
    /// Writes the time in four numbers: days, hours, minutes and seconds. No other time in the game is written so.
    /// </summary>
    static string Written(long left) => $"{left / 86_400:D2}:{left / 3600 % 24:D2}:{left / 60 % 60:D2}:{left % 60:D2}";

    /// <summary>Shows only packages that the store sells.</summary>
    void Show()
    {
        _rounds.Clear();
        Array.Clear(_shown);
        for (int round = 0; round < Rounds.Count; round++)
            foreach (PackageEntry package in IAPManager.Instance.GetPackagesByCategory(Rounds[round].Category))
                if (IAPManager.Instance.IsProductAvailableForPurchase(package.Id))
                    Add(package, round);
        for (int i = _rounds.Count; i < _cards.Count; i++)
            _cards[i].Object.IsOn = false;
    }

    void Add(PackageEntry package, int round)
    {
        if (_rounds.Count == _cards.Count)
            _cards.Add(card.Copy(cards.Object).Need<PackageCard>());
        PackageCard next = _cards[_rounds.Count];
        next.Object.IsOn = true;
        next.Show(package, round);
        _rounds.Add(round);
    }

    /// <summary>Packages that can be bought again after a while.</summary>
    /// <param name="EndOf">When the round ends that a moment belongs to. Both in milliseconds since 1970.</param>
    public sealed record Round(string Category, Func<long, long> EndOf)
    {
        public long SecondsLeft(long nowMs) => (EndOf(nowMs) - nowMs) / 1000;
    }
}
