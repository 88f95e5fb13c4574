namespace Server;

/// <summary>
/// How many keys the special modes cost, and who may pay more of them for a higher reward. A sweep costs as many as an
/// entry.
/// </summary>
static class EntryPrices
{
    public const string NoSuchMode = "ERR_INVALID_MODE",
        NoMember = "ERR_MEMBERSHIP_REQUIRED",
        NotEnough = "ERR_NOT_ENOUGH_CURRENCY";

    /// <summary>The price of a mode; null if it is free or there is no such mode.</summary>
    public static ModeEntry? PriceOf(Account account, string mode)
    {
        GameModeType? named = Requests.Named<GameModeType>(mode);
        return account.Economy.modeEntries.Find(entry => entry.mode == named);
    }

    /// <summary>Takes the keys for an entry. If there are too few, it takes none and returns false.</summary>
    /// <param name="reservedDay">
    /// The day whose advertisement has reduced the price, and is used up by that; empty if none did.
    /// </param>
    public static bool TryCharge(Account account, ModeEntry price, int multiplier, out int keys, out string reservedDay)
    {
        reservedDay = "";
        keys = KeysFor(account, price, multiplier);
        bool isCheaper =
            multiplier == ModeEntry.HighestMultiplier
            && price.hasAdvertisement
            && AdvertisementCounts.EntriesBeforeNext(account, price.key) == 0;
        if (!Purse.TryTakeKeys(account, price.key, keys))
            return false;
        if (isCheaper)
            reservedDay = AdvertisementCounts.CountEntry(account, price.key);
        return true;
    }

    /// <summary>How many keys the player has to pay now.</summary>
    public static int KeysFor(Account account, ModeEntry price, int multiplier) =>
        price.keys * ModeEntry.TimesThePrice(multiplier, AdvertisementCounts.EntriesBeforeNext(account, price.key) > 0);

    /// <summary>Whether the player may use this reward multiplier.</summary>
    public static bool IsAllowed(Account account, int multiplier) =>
        account.IsDeveloper
        || ModeEntry.MembershipsFor(multiplier).All(needed => Memberships.IsActive(account, needed));
}
