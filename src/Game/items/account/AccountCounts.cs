/// <summary>Where the save keeps how many the account has of what the server counts. The purse has its own doors.</summary>
public static class AccountCounts
{
    /// <summary>Null for what isn't counted there.</summary>
    public static int? Of(ServerAuthorityData account, ItemIDType item) => PlaceOf(item)?.Invoke(account);

    /// <summary>False, and nothing is kept, for what isn't counted there.</summary>
    public static bool TrySet(ServerAuthorityData account, ItemIDType item, long count)
    {
        if (PlaceOf(item) is not { } place) return false;
        place(account) = (int)Math.Clamp(count, 0, int.MaxValue);
        return true;
    }

    static CountInSave? PlaceOf(ItemIDType item) => AccountItems.Of(item) is { Place: ItemPlace.Collection or ItemPlace.Bag or ItemPlace.Heroes } known ? known.Count : null;
}
