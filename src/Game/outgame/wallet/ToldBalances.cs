using OutGame.Backend;

/// <summary>
/// Takes over balances that one answer of the server tells: of currencies, keys and collected goods. All rules about
/// answers that come late or were never heard stand here, so a purse only says what was told. It tells the listeners
/// once all is written.
/// </summary>
/// <param name="asked">When the server was asked, as the answer says.</param>
/// <param name="isRepeated">What the answer says in `idempotent`.</param>
/// <param name="isChange">
/// Whether it answers a change. Whoever has only asked must not keep the answer to a change from being believed.
/// </param>
sealed class ToldBalances(ReadTicket asked, bool isRepeated, bool isChange)
{
    readonly HashSet<string> _unanswered = UntoldChanges.Unanswered;

    /// <summary>For balances that are certainly newer than any others.</summary>
    public ToldBalances()
        : this(RewardSettlement.CaptureReadTicket(), isRepeated: false, isChange: true) { }

    /// <summary>
    /// The change that the server has just granted, and that the known balance doesn't include yet.
    /// </summary>
    public (ItemIDType Thing, int Amount)? Granted { get; init; }

    /// <summary>Whether a balance was left out that may be old. Only another question can tell the true one.</summary>
    public bool MustBeRead { get; private set; }

    /// <param name="thing">One that a field of the save counts.</param>
    public void Take(AccountItem thing, long told)
    {
        ref int known = ref thing.Count!(SaveLoadDataManager.Instance.Server); // The caller has looked.
        string barrier = BarrierOf(thing);
        // Another change was sent and not answered, and nobody knows whether the server has counted it. The known
        // balance includes it, so that one stays until the answer to the other change comes.
        if (_unanswered.Contains(thing.Name))
        {
            if (Granted is { } granted && granted.Thing == thing.Item)
                known = (int)Math.Clamp(known + (long)granted.Amount, 0, int.MaxValue);
        }
        // A newer answer has come first. This one would take away what it has told.
        else if (isRepeated || RewardSettlement.IsProtectedFromRead(barrier, asked))
        {
            MustBeRead = true;
            return;
        }
        else
        {
            // What the player has earned or spent without a line would seem undone until the server hears of it.
            known = UntoldChanges.AddTo(told, thing.Name);
            if (thing.Item == ItemIDType.StarGem)
                ClaimPendingOverlay.Claims.CountGems();
        }
        if (isChange)
            RewardSettlement.MarkExact(barrier);
    }

    static string BarrierOf(AccountItem thing) =>
        thing.Place switch
        {
            ItemPlace.Wallet => RewardSettlement.WalletBarrierKey(thing.Name),
            ItemPlace.Keys => RewardSettlement.KeyBarrierKey(thing.Name),
            _ => RewardSettlement.PersistentBarrierKey(thing.Name),
        };
}
