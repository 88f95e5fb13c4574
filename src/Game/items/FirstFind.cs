using Engine;

/// <summary>The sign beside its number says nothing to somebody who has never held such a thing.</summary>
static class FirstFind
{
    /// <summary>The name rises, and ends above the picture of what it names.</summary>
    const float FromHead = 0.6f;

    /// <summary>Once for each kind.</summary>
    public static void TellName(Item item, Player hero)
    {
        KeyValueStore store = Game.Of<KeyValueStore>();
        string key = $"item_named_{item.itemID}";
        // Two names at one time can't be read. The other thing says its own the next time.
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
