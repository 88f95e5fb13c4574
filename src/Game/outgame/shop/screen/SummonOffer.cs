/*
 * Sells single and tenfold draws, and keeps their prices in step with the crystal stones the
 * player owns. While it is enabled it listens to the bag, and a change in crystal stones rewrites
 * both labels. A press runs Draw, which checks the hero lock, then the service and the bag, then
 * the stones, and only then has ISummons draw. Each early return there first reports its reason
 * for the telemetry action begun at the top.
 */
using Engine;
using OutGame.Analytics;
using OutGame.Backend;

/// <summary>One draw or ten, paid with crystal stones. Who has too few is asked how many to buy.</summary>
public sealed class SummonOffer : Component
{
    const string Ten = "shop.summon10", One = "shop.summon1", OddsPage = "/odds";

    public required PayButton single, ten;
    public required Text singleLabel, tenLabel;
    public required Button odds;

    /// <summary>Fragments of heroes; otherwise equipment.</summary>
    public bool isForHeroes;

    /// <summary>
    /// Kept from Enabled, so that Disabled takes the handler off the very object it was added to.
    /// While it is null, Draw stops as not ready.
    /// </summary>
    ItemManager? _bag;

    static ISummons? Summons => Game.Find<ISummons>();

    protected override void Created()
    {
        single.WhenPressed(() => Draw(1));
        ten.WhenPressed(() => Draw(10));
        odds.Authored += static () =>
        {
            if (BackendEndpoints.Page($"{BackendEndpoints.FunctionsBaseUrl}{OddsPage}") is { } page) Game.Of<IDesktop>().Open(page);
        };
    }

    protected override void Enabled()
    {
        if ((_bag = ItemManager.InstanceOrNone) is { } bag) bag.OnItemCountChanged += Show;
        Show();
    }

    protected override void Disabled()
    {
        if (_bag is { } bag) bag.OnItemCountChanged -= Show;
    }

    void Show(ItemIDType item, int count)
    {
        if (item == ItemIDType.CrystalStone) Show();
    }

    void Show()
    {
        Label(singleLabel, One, 1);
        Label(tenLabel, Ten, 10);
        // Without an ISummons all three buttons are dead, the odds included, until a later Show
        // finds one.
        single.Object.Get<Button>()!.isPressable = ten.Object.Get<Button>()!.isPressable = odds.isPressable = Summons is not null; // A PayButton is on one.
    }

    static void Label(Text label, string words, int count)
    {
        int price = UserCurrencyManager.Rules.summonPrice * count;
        string number = AnimatedCurrencyDisplay.FormatNumber(price);
        // At a summonPrice of 30, ten draws cost 300: with 299 stones the number is styled as
        // dear, with 300 it is plain.
        label.Show(words, ItemManager.CountOwned(ItemIDType.CrystalStone) >= price ? number : $"<style=dear>{number}</style>");
    }

    async Task Draw(int count)
    {
        RtOp? wish = RetentionTelemetry.BeginAction(RtAction.Summon, $"{(isForHeroes ? "hero" : "equip")}_{count}");
        if (isForHeroes && !SummonPage.IsHeroSummonShopUnlocked())
        {
            RetentionTelemetry.ReportLocalBlocked(wish, RtReason.Locked, restriction: RtRestriction.Locked);
            return;
        }
        if (Summons is not { } summons || _bag is null)
        {
            RetentionTelemetry.ReportLocalBlocked(wish, RtReason.NotReady);
            return;
        }
        int price = UserCurrencyManager.Rules.summonPrice * count, have = ItemManager.CountOwned(ItemIDType.CrystalStone);
        if (have < price)
        {
            RetentionTelemetry.ReportLocalBlocked(wish, RtReason.Insufficient, nameof(ItemIDType.CrystalStone), price, have);
            // Asks only for what is missing: a price of 300 with 120 owned gives 180. The draw
            // ends here, so it takes another press after buying.
            GemPurchase.Ask(ItemIDType.CrystalStone, price - have);
            return;
        }
        bool isDrawn = await (isForHeroes ? summons.DrawHeroes(count) : summons.DrawEquipment(count));
        RetentionTelemetry.ReportAction(wish, isDrawn ? RtActionPhase.Confirmed : RtActionPhase.Rejected, isDrawn ? "ok" : "fail", isDrawn ? null : RtReason.Unknown, RtAuthority.ServerSnapshot);
        // The component may have been destroyed during the await.
        if (IsAlive) Show();
    }
}
