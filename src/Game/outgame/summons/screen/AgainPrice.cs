using Engine;

/// <summary>What the next draw costs, on the button that draws again.</summary>
static class AgainPrice
{
    const string One = "UI_Summon1_Name",
        Ten = "UI_Summon10_Name";
    static readonly Color _tooDear = Color.Parse("#ff9a8a");

    /// <summary>Null where nobody counts them.</summary>
    public static int? Stones => SaveLoadDataManager.Instance.Server.crystalStones;

    public static void Show(Text label, Text price, bool isSingle, int cost)
    {
        label.Show(isSingle ? One : Ten);
        price.Show("summon.price", cost);
        price.color = Stones < cost ? _tooDear : null;
    }

    /// <summary>True, and the player is asked whether he buys the rest, when he has too few.</summary>
    public static bool IsTooDear(int cost)
    {
        if (!(Stones < cost))
            return false;
        GemPurchase.Ask(ItemIDType.CrystalStone, cost - Stones.Value);
        return true;
    }
}
