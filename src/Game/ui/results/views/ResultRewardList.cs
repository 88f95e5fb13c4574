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

    public void ShowWon(IReadOnlyList<RewardPopup.RewardItemData> rewards)
    {
        title.Show("popup.rewards");
        Item[] won = Fill(rewards);
        // The name of a single reward stands above what it is for.
        about.Object.IsOn = !RewardUses.Explain(won, uses) || won.Length == 1;
    }

    /// <summary>Shows what the player had paid, and what he has found all the same.</summary>
    public void ShowGivenBack(
        IReadOnlyList<RewardPopup.RewardItemData> paid,
        IReadOnlyList<RewardPopup.RewardItemData> finds
    )
    {
        title.Show(finds.Count > 0 ? "popup.rewards" : "result.given_back");
        Fill([.. paid, .. finds]);
        (about.Object.IsOn, uses.Object.IsOn) = (true, false);
    }

    /// <returns>Those that a catalog knows.</returns>
    Item[] Fill(IReadOnlyList<RewardPopup.RewardItemData> things)
    {
        Object.IsOn = things.Count > 0;
        ItemDatabase catalog = DataManager.Instance.ItemDB;
        Item?[] items = [.. things.Select(thing => catalog.GetItemByID((int)thing.itemType))];
        for (int i = 0; i < slots.Length; i++)
            if (i < items.Length)
                slots[i].Show(items[i], AnimatedCurrencyDisplay.FormatCount(things[i].amount));
            else
                slots[i].Object.IsOn = false;
        about.Show(items is [{ } only] ? only.localizedName.Name : "popup.rewards.about");
        return [.. items.OfType<Item>()];
    }
}
