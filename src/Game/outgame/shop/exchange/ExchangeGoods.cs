using Engine;

namespace OutGame.Backend;

/// <summary>How the goods of the exchange look and read.</summary>
static class ExchangeGoods
{
    public static Item? Find(ItemIDType? item) =>
        item is { } known ? DataManager.Instance.ItemDB.GetItemByID((int)known) : null;

    public static Picture? PictureOf(ItemIDType? item) => Find(item)?.itemIcon;

    public static string NameOf(ItemIDType? item) =>
        Find(item) is { } known ? Game.Of<Texts>().Of(known.localizedName) : $"{item}";

    /// <summary>"Grindstone ×100".</summary>
    public static string NameOf(ItemIDType? item, long count) =>
        count > 1 ? Game.Of<Texts>().Format("exchange.many", NameOf(item), count) : NameOf(item);

    /// <summary>A price or a purse, with the picture of its coin.</summary>
    public static string Sum(ItemIDType? coin, long count) => string.Create(Texts.Writing, $"{Sign(coin)} {count:N0}");

    /// <summary>The picture of a thing, to stand among letters.</summary>
    public static string Sign(ItemIDType? item) => PictureOf(item) is { } picture ? $"<sprite={picture.Name}>" : "";
}
