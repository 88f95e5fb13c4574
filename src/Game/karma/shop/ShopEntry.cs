using Engine;

/// <summary>The words of the shop for its goods, and their prices.</summary>
public abstract class ShopEntry : IChecked
{
    public Picture? icon;
    public TextRecord? localizedShopName,
        localizedShopDescription;

    /// <summary>Nothing reads it: the counter shows a name and what it does.</summary>
    public TextRecord? localizedShopSubName;

    /// <summary>The price of the first purchase, of the second one and so on, in karma levels.</summary>
    public List<int> levelCosts = [];

    public int FirstCost => levelCosts.Count == 0 ? 0 : levelCosts[0];

    public void Check(ContentCheck check)
    {
        int wrong = levelCosts.FindIndex(static cost => cost < 0);
        if (wrong >= 0)
            check.Mistake(
                $"{nameof(levelCosts)}: expected prices of at least 0, found {levelCosts[wrong]}",
                nameof(levelCosts),
                wrong
            );
    }

    private protected static T ParseEnumOrDefault<T>(string text)
        where T : struct, Enum => Enum.TryParse(text, ignoreCase: true, out T found) ? found : default;
}
