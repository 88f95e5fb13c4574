/// <summary>Turns rewards from the server into entries of the reward popup.</summary>
static class GrantedThings
{
    /// <summary>One entry for each kind of item, with its sum. Items that the game doesn't know are left out.</summary>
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
