using Engine;

/// <summary>What the shop says of a thing, and what it asks for it.</summary>
public abstract class ShopEntry
{
    public Picture? icon;
    public TextRecord? localizedShopName,
        localizedShopSubName,
        localizedShopDescription;

    /// <summary>In karma levels. The first price is that of the first purchase.</summary>
    public List<int> levelCosts = [];

    public int FirstCost => levelCosts.Count == 0 ? 0 : levelCosts[0];

    private protected static T ParseEnumOrDefault<T>(string text)
        where T : struct, Enum => Enum.TryParse(text, ignoreCase: true, out T found) ? found : default;
}
