/*
 * Offers grant buttons for account items, grouped by a fixed table, with satiety added at the end.
 * Write walks the table and passes the amount that the panel returns straight to CheatGifts, which
 * does the granting. The page keeps no state.
 */
using OutGame.Backend;

/// <summary>Gives currencies, keys and other things that the account collects.</summary>
public sealed class PermanentCurrencyPage : CheatPage
{
    /// <summary>
    /// The order here is the order on the page. A further item needs only its entry in a group,
    /// since Write takes name and buttons from the item type.
    /// </summary>
    static readonly IReadOnlyList<(string Title, IReadOnlyList<ItemIDType> Items)> _groups =
    [
        (
            "cheat.currency.purse",
            [
                ItemIDType.StarGem,
                ItemIDType.CrystalStone,
                ItemIDType.CrystalFragment,
                ItemIDType.StarSeed,
                ItemIDType.Grindstone,
                ItemIDType.PhantasmStone,
            ]
        ),
        ("cheat.currency.keys", [ItemIDType.GoldenKey, ItemIDType.DimensionKey, ItemIDType.RootKey]),
        (
            "cheat.currency.things",
            [
                ItemIDType.PreservedFood,
                ItemIDType.Chocolate,
                ItemIDType.EventCoin,
                ItemIDType.SilverCoin,
                ItemIDType.SkinTicket,
                ItemIDType.PassExp,
                ItemIDType.UniversalFragment,
            ]
        ),
        (
            "cheat.currency.pieces",
            [
                ItemIDType.EquipmentFragmentNormal,
                ItemIDType.EquipmentFragmentAdvanced,
                ItemIDType.EquipmentFragmentRare,
                ItemIDType.EquipmentFragmentEpic,
                ItemIDType.EquipmentFragmentLegend,
            ]
        ),
    ];

    public override CheatCategory Category => CheatCategory.PermanentCurrency;

    public override void Write(CheatPanel panel)
    {
        panel.Note("cheat.currency.about");
        foreach ((string title, IReadOnlyList<ItemIDType> items) in _groups)
        {
            panel.Group(title);
            // The grant method is called for every item on every pass, mostly without a press. It
            // therefore has to cope with the amount that stands for no press.
            foreach (ItemIDType item in items)
                CheatGifts.CheatGrantPermanent(
                    item,
                    panel.Grants("cheat.name", CheatManager.CurrencyGrantSteps, ExchangeGoods.NameOf(item))
                );
        }
        panel.Group("cheat.currency.other");
        // Satiety isn't granted by item type, so it can't be a row of the table and has its own
        // call.
        CheatGifts.CheatGrantSatiety(panel.Grants("cheat.satiety", CheatManager.CurrencyGrantSteps));
    }
}
