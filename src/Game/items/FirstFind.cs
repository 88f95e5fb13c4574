using Engine;

/// <summary>
/// Shows the name of an item when the player first finds one of its kind, since its picture alone tells him nothing
/// yet.
/// </summary>
static class FirstFind
{
    /// <summary>
    /// How far above the hero messages about an item begin to rise. They end above the picture of the item.
    /// </summary>
    public const float FromHead = 0.6f;

    /// <summary>Does nothing for a kind that was named before.</summary>
    public static void TellName(Item item, Player hero)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        string key = $"item_named_{item.itemID}";
        // Two messages at one time can't be read, so this item is named the next time it is found.
        if (store.GetInt(key) > 0 || Game.Current.Scenes.Find<InGameMessageView>() is not null)
            return;
        store.SetInt(key, 1);
        store.FlushSoon();
        InGameMessageManager.Instance.ShowMessage(
            Game.Of<Texts>().Of(item.localizedName),
            hero.Object,
            overrideOffset: FromHead
        );
    }
}
