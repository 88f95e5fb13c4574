using Engine;

/// <summary>
/// Names each kind of item when the player first finds one, since its sign alone tells him nothing yet.
/// </summary>
static class FirstFind
{
    /// <summary>Words about an item rise from here, and end above its picture.</summary>
    public const float FromHead = 0.6f;

    /// <summary>Does nothing for a kind that was named before.</summary>
    public static void TellName(Item item, Player hero)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        string key = $"item_named_{item.itemID}";
        // Two names at one time can't be read, so this item is named the next time.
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
