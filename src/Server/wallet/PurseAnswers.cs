/*
 * Turns wallet requests into calls to Purse, Stamina, Runs, Gains and AdvertisementCounts, and
 * tells the state that results. The class keeps no state of its own. Its methods first make or
 * refuse the change and then read the balances, so that the answer shows what is true afterwards.
 * Key requests end in TellKeys, and those about stamina in Stamina.Tell, with an error text that
 * is empty on success.
 */
namespace Server;

/// <summary>
/// Answers the game's requests about currencies, keys and stamina. The game shows a missing value as 0, so every answer
/// contains all of them, even a refusal.
/// </summary>
static class PurseAnswers
{
    /// <summary>
    /// TooMuch is also the answer when the rules for gains refuse to add a key, and both it and
    /// NotEnough are given for key amounts of zero or less.
    /// </summary>
    const string NotEnough = "ERR_NOT_ENOUGH_CURRENCY",
        TooMuch = "ERR_LIMIT_REACHED",
        NoSuchKey = "ERR_INVALID_KEY_TYPE";

    /// <summary>The reason under which payments for special modes are noted, as the rules for gains name it.</summary>
    const string ForEntry = "event_mode_entry";

    [Function("walletGetBalances")]
    static WalletBalancesResponse Balances(Account account) =>
        new() { entries = Purse.Of(account).Balances(), updatedAtUtc = account.NowText };

    /// <summary>
    /// The response is given no error text: a refusal shows only as ok being false, next to the
    /// unchanged balances.
    /// </summary>
    [Function("gameWalletMutateCurrency")]
    static WalletMutateCurrencyResponse Change(Account account, WalletMutateCurrencyRequest asked)
    {
        // The purse holds keys and collected items as well, so the name has to be that of a
        // currency before anything is changed.
        bool isDone = Purse.Currencies.Contains(asked.currency) && TryChange(account, asked);
        Purse purse = Purse.Of(account);
        return new()
        {
            ok = isDone,
            balance = purse[asked.currency],
            entries = purse.Balances(),
        };
    }

    /// <summary>
    /// Star seeds can be the reward of a run. If RunEnds finds a run that is being rewarded now, it
    /// decides about the change. Otherwise they go through the purse and the rules for gains, like
    /// other currencies.
    /// </summary>
    static bool TryChange(Account account, WalletMutateCurrencyRequest asked) =>
        asked.currency == Purse.StarSeed && RunEnds.RewardedNow(account) is { } run
            ? RunEnds.TryReward(account, run, asked)
            : Purse.TryChange(account, asked.currency, asked.delta, asked.reason);

    [Function("walletGetSatiety")]
    static WalletSatietyResponse GetStamina(Account account) => Stamina.Tell<WalletSatietyResponse>(account);

    /// <summary>
    /// Serves two cases. With suppressRunIdAssignment it just takes stamina, and without it the
    /// request opens a run, with the amount passed on in the wish.
    /// </summary>
    [Function("gameWalletSpendSatiety")]
    static WalletSatietyResponse SpendStamina(Account account, WalletSpendSatietyRequest asked)
    {
        if (asked.suppressRunIdAssignment)
        {
            if (!Stamina.TrySpend(account, asked.amount, asked.secondsAgo))
                return Stamina.Tell<WalletSatietyResponse>(account, Runs.NotEnoughStamina);
            // Noted only once the stamina is really spent. A rule that names this reason can later
            // allow a gain against the payment, so noting it before a refusal would give something
            // for nothing.
            Gains.Spent(account, Stamina.Name, asked.amount, ForEntry);
            return Stamina.Tell<WalletSatietyResponse>(account);
        }
        var wish = new RunWish(
            Campaign.FirstChapter(account, asked.normalStageIndex),
            asked.amount,
            asked.selectedCharacterType,
            asked.clientRunId,
            asked.clientRunSeed,
            asked.clientKarmaRngSeed,
            asked.rewardMultiplier,
            asked.rewardScale,
            IsListed: true,
            asked.secondsAgo
        );
        (Run? run, string refusal, bool isKnown) = Runs.Open(account, wish);
        // A refused run takes the same way as an opened one: the refusal becomes the error text,
        // and the current stamina is told in both cases.
        WalletSatietyResponse answer = Stamina.Tell<WalletSatietyResponse>(account, refusal, run);
        answer.idempotent = isKnown;
        return answer;
    }

    [Function("gameWalletAddSatiety")]
    static WalletSatietyResponse AddStamina(Account account, WalletAddSatietyRequest asked) =>
        Stamina.Tell<WalletSatietyResponse>(
            account,
            Stamina.TryAdd(account, asked.amount, asked.source, asked.secondsAgo) ? "" : TooMuch
        );

    [Function("walletGetKeys")]
    static WalletKeyResponse GetKeys(Account account) => TellKeys(account);

    /// <summary>
    /// Passes the amount on with its sign turned. ChangeKey checks the amount as it was asked, so a
    /// negative one can't make spending add keys.
    /// </summary>
    [Function("walletSpendKey")]
    static WalletKeyResponse SpendKey(Account account, WalletKeyMutationRequest asked) =>
        ChangeKey(account, asked, -asked.amount, NotEnough);

    [Function("gameWalletAddKey")]
    static WalletKeyResponse AddKey(Account account, WalletKeyMutationRequest asked) =>
        ChangeKey(account, asked, asked.amount, TooMuch);

    [Function("walletConsumeEventModeAdEntry")]
    static WalletKeyResponse EnterForAdvertisement(Account account, WalletEventModeAdEntryRequest asked)
    {
        if (!Purse.Keys.Contains(asked.keyType))
            return TellKeys(account, NoSuchKey);
        // Looks at the day for which CountEntry will count. Shortly after midnight that can still
        // be the old day, so a full count there doesn't block the entry of the new one.
        if (AdvertisementCounts.EntriesBeforeNext(account, asked.keyType) >= account.Economy.eventAdEntriesADay)
            return TellKeys(account, TooMuch);
        AdvertisementCounts.CountEntry(account, asked.keyType);
        // If the mode can't be started after all, this lets the player get a key for the advertisement.
        Gains.Spent(account, asked.keyType, 1, ForEntry);
        // The counts told here are those of today. An entry that was counted for the day before
        // doesn't raise them.
        return TellKeys(account);
    }

    [Function("walletUseReviveAd")]
    static WalletReviveAdResponse Revive(Account account, WalletReviveAdRequest asked)
    {
        AdvertisementCounts counts = AdvertisementCounts.Of(account);
        // Decided before counting and kept, since the count changes below. With a limit of 2, the
        // second revive raises the count from 1 to 2 and is still allowed. Comparing again
        // afterwards would report it as refused.
        bool isLeft = counts.revives < account.Economy.adRevivesADay;
        if (isLeft)
            counts.revives++;
        return new()
        {
            ok = isLeft,
            error = isLeft ? "" : TooMuch,
            dailyReviveAdCount = counts.revives,
            lastReviveAdDate = counts.day,
            lastSaveTimeTicks = account.Now.UtcTicks,
        };
    }

    /// <summary>
    /// Shared by spending and adding, which differ in the sign of delta and in the error for a
    /// refusal. The key has to be spelled exactly as in Purse.Keys.
    /// </summary>
    static WalletKeyResponse ChangeKey(Account account, WalletKeyMutationRequest asked, int delta, string refusal)
    {
        if (!Purse.Keys.Contains(asked.keyType))
            return TellKeys(account, NoSuchKey);
        // The amount is tested first, so zero or less never reaches the purse. TryChange then
        // checks the balance and the rules for gains.
        bool isDone = asked.amount > 0 && Purse.TryChange(account, asked.keyType, delta, asked.source);
        return TellKeys(account, isDone ? "" : refusal);
    }

    static WalletKeyResponse TellKeys(Account account, string error = "")
    {
        // Purse.Of and AdvertisementCounts.Of both move their records on to the current day. The
        // first request of a day therefore already shows refilled keys and that day's counts, and
        // a key without an entry counts as 0.
        Purse purse = Purse.Of(account);
        AdvertisementCounts counts = AdvertisementCounts.Of(account);
        return new()
        {
            ok = error.Length == 0,
            error = error,
            goldenKey = purse[Purse.GoldenKey],
            dimensionKey = purse[Purse.DimensionKey],
            rootKey = purse[Purse.RootKey],
            lastKeyRefillDate = purse.lastKeyRefillDate,
            dailyEventModeAdGoldenKeyCount = counts.entries.GetValueOrDefault(Purse.GoldenKey),
            dailyEventModeAdDimensionKeyCount = counts.entries.GetValueOrDefault(Purse.DimensionKey),
            dailyEventModeAdRootKeyCount = counts.entries.GetValueOrDefault(Purse.RootKey),
            lastEventModeAdEntryDate = counts.day,
        };
    }
}
