namespace Server;

/// <summary>
/// Chocolates restore stamina. Some of them expire: those are stored in batches with an end date, the others in the
/// purse.
/// </summary>
sealed class Chocolate
{
    const string Plain = "chocolate",
        Batch = "batch",
        Discard = "discard",
        Eaten = "eaten";

    public List<TimedChocolateBatch> batches = [];
    public int lastBatch;

    public static List<TimedChocolateBatch> Timed(Account account) =>
        Of(account).batches.FindAll(batch => batch.expiresAtMs > account.NowMs);

    /// <returns>How many chocolates with an end date the player has now.</returns>
    public static int Add(Account account, int count)
    {
        Chocolate own = Of(account);
        own.lastBatch++;
        own.batches.Add(
            new()
            {
                batchId = $"{own.lastBatch}",
                count = count,
                expiresAtMs = account.NowMs + account.Economy.chocolateDays * GameDays.DayMs,
            }
        );
        return (int)Math.Min(int.MaxValue, Timed(account).Sum(static batch => (long)batch.count));
    }

    /// <summary>
    /// Eats chocolates or throws them away. If the request names a batch, all come from there. Otherwise those that
    /// expire are eaten first, and only ordinary ones are thrown away.
    /// </summary>
    [Function("walletUseChocolate", Again = nameof(Tell))]
    static ChocolateUseResponse Use(Account account, ChocolateUseRequest asked)
    {
        bool isNamed = asked.batchId.Length > 0,
            isThrownAway = asked.mode == Discard;
        if (asked.count < 1 || (asked.mode == Batch && !isNamed))
            throw new RefusedException("INVALID_ARGUMENT", "Which ones?");
        Chocolate own = Of(account);
        List<TimedChocolateBatch> timed = Timed(account);
        IEnumerable<TimedChocolateBatch> usable =
            isNamed ? timed.Where(batch => batch.batchId == asked.batchId)
            : isThrownAway ? []
            : timed.OrderBy(static batch => batch.expiresAtMs);
        int left = asked.count;
        // A refusal below takes this back, since a refused request stores nothing.
        foreach (TimedChocolateBatch batch in usable)
        {
            int taken = Math.Min(left, batch.count);
            batch.count -= taken;
            left -= taken;
        }
        // Whatever is still missing comes from the ordinary ones in the purse.
        bool isEnough =
            left == 0 || (!isNamed && Purse.TryChange(account, Plain, -left, isThrownAway ? Discard : Eaten));
        if (!isEnough)
            throw new RefusedException("FAILED_PRECONDITION", $"There are no {asked.count} such chocolates.");
        own.batches.RemoveAll(static batch => batch.count == 0);
        if (!isThrownAway)
            Stamina.Of(account).Fill((long)asked.count * account.Economy.stamina.ofChocolate);
        return Tell(account);
    }

    static Chocolate Of(Account account)
    {
        Chocolate own = account.Get<Chocolate>();
        own.batches.RemoveAll(batch => account.IsLongOver(batch.expiresAtMs));
        return own;
    }

    static ChocolateUseResponse Tell(Account account) =>
        new()
        {
            ok = true,
            normalChocolateCount = Purse.Of(account)[Plain],
            serverNowMs = account.NowMs,
            timedChocolateBatches = Timed(account),
            satietyState = Stamina.Tell<WalletSatietyResponse>(account),
        };
}
