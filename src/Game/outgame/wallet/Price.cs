using Engine;
using OutGame.Backend;
using static OutGame.Backend.RewardSettlement;

/// <summary>
/// What something costs: so many of one thing of the account. It tells whether the player can pay, so that the same
/// rewards count everywhere, and he reads the same when he has too few.
/// </summary>
/// <remarks>
/// Four things know it better themselves: satiety, which grows with time (<see cref="SatietyPurse"/>); the exchange,
/// where a price is spent from the tap on (<see cref="ExchangeFunds"/>); the fragments of a hero, of which each hero
/// has his own (<see cref="HeroTraining"/>); and boards of prizes (<see cref="GachaManager.DimensionSummonPrecheck"/>).
/// </remarks>
public sealed record Price(ItemIDType Thing, int Amount)
{
    public int Owned => ItemManager.Instance.GetItemCount(Thing);
    public bool IsPayable => Owned >= Amount;

    /// <summary>What the player reads if he has too few, or the key of that text. Null if he can pay.</summary>
    public string? Shortage => IsPayable ? null : ShortageOf(Thing);

    static PopupCanvasManager Hub => PopupCanvasManager.Instance;

    /// <summary>The sentence for a player who has too few of a thing, or its key.</summary>
    public static string ShortageOf(ItemIDType thing) =>
        DataManager.Instance.ItemDB.GetItemByID((int)thing)?.Shortage ?? Refusals.NotPaid;

    /// <summary>Tells the player that he has too few.</summary>
    public static void TellShortage(ItemIDType thing) =>
        SystemMessages.Refuse(ShortageOf(thing), SystemMessages.ShortSeconds);

    /// <summary>
    /// To be asked when the player has pressed, before anything is paid. If he seems to have too few, this waits for
    /// the rewards that he has claimed and that aren't counted yet. If he can't pay, it leads him to where he can buy
    /// the rest, or tells him.
    /// </summary>
    /// <param name="isStillWanted">
    /// False once the player has left the screen or chosen something else. Then he hears nothing more of it. Without
    /// this he can't leave: a wheel turns over all.
    /// </param>
    /// <param name="leave">Called before another screen opens in which he can buy the rest.</param>
    /// <param name="isUnheard">
    /// The same was asked for before, and nobody knows what came of it (<see cref="Payments.IsUnheard(string)"/>). It
    /// may be paid, so he needs nothing more to hear what he has bought.
    /// </param>
    public async Task<bool> CanBePaid(Func<bool>? isStillWanted = null, Action? leave = null, bool isUnheard = false)
    {
        SpendGate gate = isUnheard ? SpendGate.Proceed : await Settle(isStillWanted);
        if (gate == SpendGate.Shortage)
        {
            leave?.Invoke();
            OfferMissing();
        }
        else if (gate == SpendGate.RetryLater)
            Refusals.TellUnpaid();
        return gate == SpendGate.Proceed;
    }

    /// <summary>The wait of <see cref="CanBePaid"/>, for screens that answer a shortage in their own way.</summary>
    public async Task<SpendGate> Settle(Func<bool>? isStillWanted = null)
    {
        using var wheel = new SlowWait(SlowWait.UsualSeconds, isShown: isStillWanted is null);
        return await EnsureSpendableAsync($"{Thing}", Amount, () => Owned, isStillWanted);
    }

    /// <summary>
    /// Opens the shop for missing star gems, and asks how many to buy of what is sold for them. Of anything else the
    /// player reads that he has too few.
    /// </summary>
    public void OfferMissing()
    {
        if (Thing == ItemIDType.StarGem)
            Hub.OpenShopWithCurrencyTab();
        else if (UserCurrencyManager.Rules.shop.Exists(good => good.item == Thing))
            GemPurchase.Ask(Thing, Math.Max(1, Amount - Owned));
        else
            TellShortage(Thing);
    }
}
