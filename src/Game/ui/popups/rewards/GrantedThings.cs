using OutGame.Backend;

/// <summary>Turns rewards into the list that the player sees.</summary>
static class GrantedThings
{
    /// <summary>
    /// One entry for each kind of item, with its sum: star gems first, then the others by their numbers. Unknown names
    /// are left out; unknown numbers are not.
    /// </summary>
    public static List<RewardPopup.RewardItemData> Of(IEnumerable<RewardSettlement.Entry> rewards)
    {
        Dictionary<ItemIDType, int> sums = [];
        foreach (RewardSettlement.Entry reward in rewards)
            if (
                reward.Count > 0
                && Enum.TryParse(
                    RewardGrantDictionaryMapper.NormalizeRewardPopupKey(reward.ItemId),
                    out ItemIDType item
                )
            )
                sums[item] = sums.GetValueOrDefault(item) + reward.Count;
        return
        [
            .. sums.OrderBy(static sum => sum.Key == ItemIDType.StarGem ? 0 : (int)sum.Key)
                .Select(static sum => new RewardPopup.RewardItemData(sum.Key, sum.Value)),
        ];
    }
}
