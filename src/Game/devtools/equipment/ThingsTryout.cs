/*
 * Binds three keys to the collection window, to gifts and to throwing away; the last two walk the
 * same list from Things, so what is given can also be removed.
 */
using System.Collections;
using Engine;

/// <summary>Things that nobody wears: C opens them, Y gives some of each and P throws them away.</summary>
public sealed class ThingsTryout : Tryout
{
    protected override void Created()
    {
        On("open the things", Key.C, static () => PopupCanvasManager.Instance.OpenCollection());
        On("give things", Key.Y, () => Run(Co_Give()));
        On("throw all things away", Key.P, static () => ThrowAll().Watch("throwing all away"));
    }

    /// <summary>Gives few of the first kinds and many of the last.</summary>
    static IEnumerator Co_Give()
    {
        const int InAStep = 8;
        int given = 0;
        foreach (Item item in Things())
        {
            // The amount grows with the cube of the position: 1, 2, 9, 28, 65 and so on. The calls
            // are not awaited.
            ItemManager
                .GrantRewardAsync((ItemIDType)item.itemID, 1 + given * given * given, "tryout", idempotencyKey: null)
                .Watch("giving things");
            given++;
            // Pauses after every eighth item, which spreads the requests over several frames.
            if (given % InAStep == 0)
                yield return null;
        }
    }

    static async Task ThrowAll()
    {
        // One kind at a time, each awaited before the next; kinds with a count of zero are
        // skipped.
        foreach (Item item in Things())
            if (ItemManager.Instance.GetItemCount((ItemIDType)item.itemID) is > 0 and var count)
                await ThrownItems.Throw((ItemIDType)item.itemID, count);
    }

    /// <summary>
    /// Both coins and PassExp are left out, so neither key touches them.
    /// </summary>
    static IEnumerable<Item> Things() =>
        (
            (ItemCategory[])
                [ItemCategory.Material, ItemCategory.SystemItem, ItemCategory.CharacterFragment, ItemCategory.Currency]
        )
            .SelectMany(static kind => DataManager.Instance.ItemDB.GetItemsByCategory(kind))
            .Where(static item =>
                (ItemIDType)item.itemID is not (ItemIDType.GoldCoin or ItemIDType.SilverCoin or ItemIDType.PassExp)
            );
}
