using Engine;

/// <summary>The pictures of gifts in letters. Gifts without a picture aren't shown.</summary>
public static class MailIcons
{
    /// <summary>Null for an unknown gift.</summary>
    public static Picture? Find(string gift) => ItemOf(gift)?.itemIcon;

    /// <inheritdoc cref="Find"/>
    public static Item? ItemOf(string gift) =>
        AccountItems.ItemOf(gift) is { } item ? DataManager.Instance.ItemDB.GetItemByID((int)item) : null;
}
