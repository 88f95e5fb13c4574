using Engine;
using OutGame.IAP;

/// <summary>
/// The supply of the day, tickets for gems, and packages that can be bought again each day, week or month.
/// </summary>
public sealed class PackagePage : Component
{
    /// <summary>The time after which a package can be bought again.</summary>
    public enum Round
    {
        Day,
        Week,
        Month,
    }

    /// <summary>The server's names for the packages of each round.</summary>
    static readonly IReadOnlyList<string> _categories = ["daily", "weekly", "monthly"];

    public required Box cards;
    public required Template card;

    readonly List<PackageCard> _cards = [];

    /// <summary>The round of each card that is shown.</summary>
    readonly List<Round> _rounds = [];

    /// <summary>The seconds that were written last, by round.</summary>
    readonly long?[] _shown = new long?[_categories.Count];

    StoreChanges Changes => field ??= new(Show);

    /// <summary>Seconds until packages of a round can be bought again.</summary>
    public static long SecondsLeft(Round round, long nowMs)
    {
        long end = round switch
        {
            Round.Day => DailyResetPolicy.NextResetAt(nowMs, GameDays.ShopHour),
            Round.Week => ShopRound.Week(nowMs).EndMs,
            _ => ShopRound.Month(nowMs).EndMs,
        };
        return (end - nowMs) / 1000;
    }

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
        for (Round round = Round.Day; round <= Round.Month; round++)
        {
            long left = SecondsLeft(round, now);
            if (left == _shown[(int)round])
                continue;
            bool isNewRound = left > _shown[(int)round];
            if (isNewRound)
                Ask();
            _shown[(int)round] = left;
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
        for (Round round = Round.Day; round <= Round.Month; round++)
            foreach (PackageEntry package in IAPManager.Instance.GetPackagesByCategory(_categories[(int)round]))
                if (IAPManager.Instance.IsProductAvailableForPurchase(package.Id))
                    Add(package, round);
        for (int i = _rounds.Count; i < _cards.Count; i++)
            _cards[i].Object.IsOn = false;
    }

    void Add(PackageEntry package, Round round)
    {
        if (_rounds.Count == _cards.Count)
            _cards.Add(card.Copy(cards.Object).Need<PackageCard>());
        PackageCard next = _cards[_rounds.Count];
        next.Object.IsOn = true;
        next.Show(package, round);
        _rounds.Add(round);
    }
}
