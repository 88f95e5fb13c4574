namespace Server;

/// <summary>The account's currencies, keys and collected items, by the names that the game uses.</summary>
sealed class Purse
{
    public const string StarGem = "StarGem",
        CrystalStone = "CrystalStone",
        StarSeed = "StarSeed",
        GoldenKey = "goldenKey",
        DimensionKey = "dimensionKey",
        RootKey = "rootKey";

    public static readonly IReadOnlyList<string> Currencies =
    [
        .. AccountItems.In(ItemPlace.Wallet).Select(static known => known.Name),
    ];
    public static readonly IReadOnlyList<string> Keys =
    [
        .. AccountItems.In(ItemPlace.Keys).Select(static known => known.Name),
    ];

    public bool isOpen;
    public string lastKeyRefillDate = "";
    public Dictionary<string, int> owned = [];

    public int this[string what] => owned.GetValueOrDefault(what);

    /// <summary>The current purse. The first call of a day fills up the daily keys.</summary>
    public static Purse Of(Account account)
    {
        Purse purse = account.Get<Purse>();
        if (!purse.isOpen)
        {
            purse.isOpen = true;
            purse.owned = new(account.Economy.newAccount);
        }
        if (purse.lastKeyRefillDate != account.Day)
        {
            // If the clock was wrong and a day comes again, the keys are filled up once more. They may have been full
            // the first time, and then the player received none.
            foreach ((string key, int count) in account.Economy.dailyKeys)
                if (Campaign.HighestNormal(account) + 1 >= account.Economy.dailyKeysFromStage.GetValueOrDefault(key))
                    purse.owned[key] = Math.Max(purse[key], count);
            purse.lastKeyRefillDate = account.Day;
        }
        return purse;
    }

    /// <summary>
    /// Takes keys for an entry. One from just before midnight may arrive after it, and would take keys that the new day
    /// has brought. So the old day's come first for a minute, if they are enough and nothing has filled them up yet.
    /// </summary>
    /// <returns>False if there are too few, and then nothing has changed.</returns>
    public static bool TryTakeKeys(Account account, string key, int count)
    {
        Purse purse = account.Get<Purse>();
        bool isOfOldDay = purse.lastKeyRefillDate == account.DayOfSending;
        if (!isOfOldDay || purse[key] < count)
            purse = Of(account);
        if (purse[key] < count)
            return false;
        purse.Add(key, -count);
        return true;
    }

    /// <summary>The name of a key, which may also be spelled like "golden_key"; null if there is no such key.</summary>
    public static string? FindKey(string name) =>
        AccountItems.Find(name) is { Place: ItemPlace.Keys } key ? key.Name : null;

    /// <summary>
    /// Adds or takes an amount, if the rules allow it and there is enough. If it returns false, nothing has changed.
    /// </summary>
    /// <param name="reason">The reason that the game gives.</param>
    public static bool TryChange(Account account, string what, int delta, string reason)
    {
        Purse purse = Of(account);
        if (purse[what] + (long)delta < 0)
            return false;
        if (delta > 0 && !Gains.TryTake(account, what, delta, reason))
            return false;
        if (delta < 0)
        {
            if (!Gains.IsWorthPaying(account, what, -(long)delta, reason))
                return false;
            Gains.Spent(account, what, -(long)delta, reason);
        }
        purse.Add(what, delta);
        return true;
    }

    /// <param name="amount">Below zero to take some, which must be there.</param>
    /// <returns>The new balance.</returns>
    public int Add(string what, long amount)
    {
        owned[what] = (int)Math.Min(this[what] + amount, int.MaxValue);
        return owned[what];
    }

    public List<WalletBalanceEntry> Balances() =>
        [.. Currencies.Select(currency => new WalletBalanceEntry { currency = currency, amount = this[currency] })];
}
