using Engine;

/// <summary>The pictures of what letters hold. What has none isn't shown.</summary>
public static class MailIcons
{
    /// <summary>Null for what no catalog knows.</summary>
    public static Picture? Find(string gift) => ItemOf(gift)?.itemIcon;

    /// <inheritdoc cref="Find"/>
    public static Item? ItemOf(string gift) =>
        AccountItems.ItemOf(gift) is { } item ? DataManager.Instance.ItemDB.GetItemByID((int)item) : null;
}
