using Engine;
using OutGame.Analytics;
using OutGame.Backend;

/// <summary>One draw or ten, paid with crystal stones. A player who has too few is asked how many to buy.</summary>
public abstract class SummonOffer : Component
{
    const string Ten = "shop.summon10",
        One = "shop.summon1";

    public required PayButton single,
        ten;
    public required Button odds;

    /// <summary>What is drawn, for reports.</summary>
    protected abstract string Kind { get; }
    protected virtual bool IsLocked => false;

    /// <summary>The part of the odds that is about this.</summary>
    protected virtual string OddsPart => "";

    /// <summary>Whether the last try to draw so many has no answer, so that it may be paid.</summary>
    protected abstract bool IsUnheard(int count);

    /// <summary>Draws and shows what came. False when nothing was drawn.</summary>
    protected abstract Task<bool> Buy(int count);

    protected override void Created()
    {
        // Both at once would show only what the later one has brought.
        single.WhenPressed(() => ten.IsWaiting ? Task.CompletedTask : Draw(1));
        ten.WhenPressed(() => single.IsWaiting ? Task.CompletedTask : Draw(10));
        odds.Authored += () => ServerPages.OpenOdds(OddsPart);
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
        Label(single, One, 1);
        Label(ten, Ten, 10);
    }

    static void Label(PayButton button, string words, int count)
    {
        Price price = SummonCalls.PriceOf(count);
        string number = AnimatedCurrencyDisplay.FormatNumber(price.Amount);
        button.label.Object.Need<Text>().Show(words, price.IsPayable ? number : $"<style=dear>{number}</style>");
    }

    async Task Draw(int count)
    {
        RtOp? wish = RetentionTelemetry.BeginAction(RtAction.Summon, $"{Kind}_{count}");
        if (IsLocked)
        {
            RetentionTelemetry.ReportLocalBlocked(wish, RtReason.Locked, restriction: RtRestriction.Locked);
            return;
        }
        if (!await SummonCalls.PriceOf(count).CanBePaid(() => IsActive, isUnheard: IsUnheard(count)))
        {
            RetentionTelemetry.ReportShortage(wish, SummonCalls.PriceOf(count));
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
}
