using Engine;

/// <summary>Tells when the player has more or fewer keys for special modes, of whatever kind.</summary>
sealed class ModeKeys
{
    public ModeKeys() => ItemManager.Instance.OnItemCountChanged += Tell;

    public event Action? Changed;

    void Tell(ItemIDType thing, int count)
    {
        if (AccountItems.Of(thing) is { Place: ItemPlace.Keys })
            Changed.Tell("modes");
    }
}
