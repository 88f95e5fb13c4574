using Engine;
using OutGame.IAP;

/// <summary>
/// The supply of the day, tickets for gems, and packages that can be bought again each day, week or month.
/// </summary>
public sealed class PackagePage : Component
{
    public static readonly IReadOnlyList<string> Categories = ["daily", "weekly", "monthly"];

    public required Box cards;
    public required Template card;

    readonly List<PackageCard> _cards = [];

    /// <summary>Of each card, its place among the categories.</summary>
    readonly List<int> _categories = [];
    readonly long[] _shown = [-1, -1, -1];
    StoreChanges? _changes;

    /// <summary>
    /// Until packages of that kind can be bought again. Weeks and months end in Korea, whatever clock days follow.
    /// </summary>
    public static long SecondsLeft(int category, long nowMs)
    {
        if (category == 0)
            return (DailyResetPolicy.NextResetAt(nowMs, GameDays.ShopHour) - nowMs) / 1000;
        DateTimeOffset now = DateTimeOffset
                .FromUnixTimeMilliseconds(nowMs)
                .ToOffset(TimeSpan.FromMinutes(GameDays.OffsetMinutes)),
            day = new(now.Date, now.Offset);
        DateTimeOffset reset = (
            category == 1 ? day.AddDays(-(((int)now.DayOfWeek + 6) % 7)) : day.AddDays(1 - day.Day)
        ).AddHours(GameDays.ShopHour);
        if (now >= reset)
            reset = category == 1 ? reset.AddDays(7) : reset.AddMonths(1);
        return (long)(reset - now).TotalSeconds;
    }

    /// <summary>Of all times only this one is counted in four numbers: days, hours, minutes and seconds.</summary>
    static string Written(long left) => $"{left / 86_400:D2}:{left / 3600 % 24:D2}:{left / 60 % 60:D2}:{left % 60:D2}";

    protected override void Enabled()
    {
        (_changes ??= new(Show)).Listen();
        Show();
    }

    protected override void Disabled() => _changes?.Leave();

    protected override void Update()
    {
        if (_categories.Count == 0)
            return;
        long now = DailyResetPolicy.NowUtcMs;
        for (int category = 0; category < _shown.Length; category++)
        {
            long left = SecondsLeft(category, now);
            if (left == _shown[category])
                continue;
            _shown[category] = left;
            for (int i = 0; i < _categories.Count; i++)
                if (_categories[i] == category)
                    _cards[i].left.Show("shop.new_in", Written(left));
        }
    }

    /// <summary>What the store doesn't sell isn't there.</summary>
    void Show()
    {
        _categories.Clear();
        Array.Fill(_shown, -1);
        for (int category = 0; category < Categories.Count; category++)
            foreach (PackageEntry package in IAPManager.Instance.GetPackagesByCategory(Categories[category]))
            {
                if (!IAPManager.Instance.IsProductAvailableForPurchase(package.Id))
                    continue;
                if (_categories.Count == _cards.Count)
                    _cards.Add(card.Copy(cards.Object).Need<PackageCard>());
                _cards[_categories.Count].Object.IsOn = true;
                _cards[_categories.Count].Show(package, category);
                _categories.Add(category);
            }
        for (int i = _categories.Count; i < _cards.Count; i++)
            _cards[i].Object.IsOn = false;
    }
}
