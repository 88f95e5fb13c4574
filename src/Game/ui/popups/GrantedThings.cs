/// <summary>What the server has given, as a player reads it.</summary>
static class GrantedThings
{
    /// <summary>Each thing once, however many times it was given. What the game doesn't know is left out.</summary>
    public static IEnumerable<RewardPopup.RewardItemData> Of(IEnumerable<RoutedRewardEntryDto>? rewards)
    {
        foreach (
            IGrouping<ItemIDType?, RoutedRewardEntryDto> same in (rewards ?? [])
                .Where(static reward => reward.count > 0)
                .GroupBy(static reward => AccountItems.ItemOf(reward.itemId))
        )
            if (same.Key is { } item)
                yield return new(item, same.Sum(static reward => reward.count));
    }
}
