/// <summary>The blessings that are won from bosses.</summary>
public static class BossBlessingCatalog
{
    public static bool IsBossBlessing(int itemId) =>
        DataManager.Instance.ItemDB.GetItemByID(itemId) is Bless { IsBossBlessing: true };

    /// <summary>The blessings whose reward still waits, in the order in which they were unlocked.</summary>
    public static List<int> GetPendingBlessings(IEnumerable<int>? unlocked, Predicate<int> isRewardConsumed) =>
        [.. (unlocked ?? []).Where(itemId => IsBossBlessing(itemId) && !isRewardConsumed(itemId))];
}
