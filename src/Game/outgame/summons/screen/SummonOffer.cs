using Engine;
using OutGame.Analytics;
using OutGame.Backend;

/// <summary>One draw or ten, paid with crystal stones. A player who has too few is asked how many to buy.</summary>
public sealed class SummonOffer : Component
{
    const string Ten = "shop.summon10",
        One = "shop.summon1";

    public required PayButton single,
        ten;
    public required Text singleLabel,
        tenLabel;
    public required Button odds;

    /// <summary>True for fragments of heroes, false for equipment.</summary>
    public bool isForHeroes;

    protected override void Created()
    {
        single.WhenPressed(() => Draw(1));
        ten.WhenPressed(() => Draw(10));
        odds.Authored += static () => ServerPages.Open(ServerPages.Odds);
    }

    protected override void Enabled()
    {
        ItemManager.Instance.OnItemCountChanged += Show;
        Show();
    }

    protected override void Disabled() => ItemManager.Instance.OnItemCountChanged -= Show;

    void Show(ItemIDType item, int count)
    {
        if (item == ItemIDType.CrystalStone)
            Show();
    }

    void Show()
    {
        Label(singleLabel, One, 1);
        Label(tenLabel, Ten, 10);
    }

    static void Label(Text label, string words, int count)
    {
        Price price = SummonCalls.PriceOf(count);
        string number = AnimatedCurrencyDisplay.FormatNumber(price.Amount);
        label.Show(words, price.IsPayable ? number : $"<style=dear>{number}</style>");
    }

    async Task Draw(int count)
    {
        RtOp? wish = RetentionTelemetry.BeginAction(RtAction.Summon, $"{(isForHeroes ? "hero" : "equip")}_{count}");
        if (isForHeroes && !SummonPage.IsHeroSummonShopUnlocked())
        {
            RetentionTelemetry.ReportLocalBlocked(wish, RtReason.Locked, restriction: RtRestriction.Locked);
            return;
        }
        Price price = SummonCalls.PriceOf(count);
        if (!await price.CanBePaid(() => IsActive))
        {
            RetentionTelemetry.ReportShortage(wish, price);
            return;
        }
        bool isDrawn = await Buy(count);
        if (isDrawn)
            RetentionTelemetry.ReportAction(wish, RtActionPhase.Confirmed, "ok", null, RtAuthority.ServerSnapshot);
        else
            RetentionTelemetry.ReportAction(
                wish,
                RtActionPhase.Rejected,
                "fail",
                RtReason.Unknown,
                RtAuthority.ServerSnapshot
            );
    }

    /// <summary>Draws and shows what came. False when nothing was drawn.</summary>
    async Task<bool> Buy(int count)
    {
        if (isForHeroes)
        {
            List<GachaManager.GachaResult>? fragments = await GachaManager.Instance.RequestFragmentGacha(count);
            Popups.Get<GachaResultPopup>().ShowResults(fragments, showRetry: true);
            return fragments is { Count: > 0 };
        }
        List<EquipmentItem>? pieces = await GachaManager.Instance.RequestAllGacha(count);
        Popups.Get<EquipGachaResultPopup>().ShowResults(pieces);
        return pieces is { Count: > 0 };
    }
}
