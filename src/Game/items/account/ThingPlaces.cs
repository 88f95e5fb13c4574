using Engine;

/// <summary>Finds the place where a thing lies.</summary>
public static class ThingPlaces
{
    /// <summary>Null for what only the server gives: points for a pass, and chocolate that expires.</summary>
    public static IThingPlace? Of(ItemIDType thing) =>
        AccountItems.Of(thing)?.Place switch
        {
            ItemPlace.Run => Game.Own<HeroPocket>(),
            ItemPlace.Wallet => UserCurrencyManager.Instance.Currencies,
            ItemPlace.Keys => UserCurrencyManager.Instance.Keys,
            ItemPlace.Collection => Game.Own<CollectedGoods>(),
            ItemPlace.Pass or ItemPlace.Batches => null,
            // Silver is paid in gold.
            null when thing == ItemIDType.SilverCoin => Game.Own<HeroPocket>(),
            // Also what this version of the game doesn't know yet.
            _ => PersistentItemManager.Instance.Bag,
        };
}
