using Engine;

/// <summary>The things that a result brings.</summary>
public sealed class ResultRewardList : Component
{
    public required Text title;

    /// <summary>As many things are shown as there are slots.</summary>
    public required ResultPanel.ResultRewardSlotDisplay[] slots;

    /// <summary>The name of a single thing, or how to learn what each of several is for.</summary>
    public required Text about;

    /// <summary>Says what things are for that the player has never won before.</summary>
    public required Text uses;

    public void ShowWon(IReadOnlyList<RewardPopup.RewardItemData> rewards) => ShowWon(Find(rewards));

    public void ShowWon(IReadOnlyList<(Item? Item, int Amount)> rewards)
    {
        title.Show("popup.rewards");
        Item[] won = Fill(rewards);
        // The name of a single reward stands above what it is for.
        about.Object.IsOn = !RewardUses.Explain(won, uses) || won.Length == 1;
    }

    /// <summary>Shows what the player had paid. He knows what that is for.</summary>
    public void ShowGivenBack(IReadOnlyList<RewardPopup.RewardItemData> paid)
    {
        title.Show("result.given_back");
        Fill(Find(paid));
        (about.Object.IsOn, uses.Object.IsOn) = (true, false);
    }

    /// <returns>The items that a catalog knows.</returns>
    Item[] Fill(IReadOnlyList<(Item? Item, int Amount)> things)
    {
        Object.IsOn = things.Count > 0;
        for (int i = 0; i < slots.Length; i++)
            if (i < things.Count)
                slots[i].Show(things[i].Item, AnimatedCurrencyDisplay.FormatCount(things[i].Amount));
            else
                slots[i].Object.IsOn = false;
        about.Show(things is [{ Item: { } only }] ? only.localizedName.Name : "popup.rewards.about");
        return [.. things.Select(static thing => thing.Item).OfType<Item>()];
    }

    static (Item? Item, int Amount)[] Find(IReadOnlyList<RewardPopup.RewardItemData> rewards)
    {
        ItemDatabase items = DataManager.Instance.ItemDB;
        return [.. rewards.Select(reward => (items.GetItemByID((int)reward.itemType), reward.amount))];
    }
}
