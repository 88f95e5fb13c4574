/*
 * Keeps a ledger of entries into special modes, so that keys are taken and given back by attempt
 * id. A paid entry goes through Begin, which checks the request, charges the purse or counts an
 * advertisement, and stores the result with Open; a free one goes through BeginFree and is stored
 * without a price. GiveBack closes an entry and returns its keys, or stores a NeverPaid entry for
 * an id it doesn't know, which Begin later refuses. All of them share the account's list of
 * entries. The answers about paid entries and refunds end in Tell or TellRefundAgain, which read
 * the balances after the change.
 */
namespace Server;

/// <summary>
/// The account's entries into special modes. The keys for an entry are given back if its run never took place. Each
/// entry is rewarded or refunded once.
/// </summary>
sealed class EventEntries
{
    public const string GivenBack = "ERR_ATTEMPT_REFUNDED",
        Cancelled = "ERR_ATTEMPT_CANCELLED_BEFORE_CHARGE";
    const string Locked = "ERR_LEVEL_LOCKED",
        OtherPrice = "ERR_ENTRY_COST_CHANGED",
        Used = "ERR_LIMIT_REACHED",
        NotPaid = "ERR_ENTRY_NOT_PAID";
    /// <summary>
    /// Remembered is the count at which Open starts removing an entry for each one it adds;
    /// LongestId is the longest id it accepts, in characters.
    /// </summary>
    const int Remembered = 100,
        LongestId = 100;

    /// <summary>
    /// In order of arrival, oldest first. Open relies on this when it picks the entry to remove.
    /// </summary>
    public List<EventEntry> entries = [];

    public EventEntry? Find(string id) => entries.Find(entry => entry.id == id);

    /// <summary>
    /// Nothing is taken until the id, the mode and all conditions in Refusal have been checked. The
    /// entry then stores what was really paid, so that a refund needn't work out the price again.
    /// </summary>
    [Function("gameRunBeginPaidEventEntry", "attemptId", Again = nameof(TellAgain))]
    static RunBeginEventAttemptV2Response Begin(Account account, RunBeginEventAttemptV2Request asked)
    {
        EventEntries own = account.Get<EventEntries>();
        // A stored id is never charged a second time. NeverPaid is answered with Cancelled, any
        // other state with GivenBack, and both are terminal.
        if (own.Find(asked.attemptId) is { } known)
            return Refuse(account, asked, known.state == EntryState.NeverPaid ? Cancelled : GivenBack, isForGood: true);
        if (EntryPrices.PriceOf(account, asked.mode) is not { } price)
            return Refuse(account, asked, EntryPrices.NoSuchMode);
        // An entry by advertisement always has multiplier 1. Otherwise the number is forced into
        // range, so 0 becomes 1.
        int multiplier = asked.entryViaDailyAdSlot
            ? 1
            : Math.Clamp(asked.rewardMultiplier, 1, ModeEntry.HighestMultiplier);
        if (Refusal(account, asked, price, multiplier) is { } problem)
            return Refuse(account, asked, problem, price.key);
        // These stay 0 and empty for an entry by advertisement, which is therefore described as
        // neither charged nor reserved.
        int keys = 0;
        string reservedDay = "";
        if (asked.entryViaDailyAdSlot)
            AdvertisementCounts.CountEntry(account, price.key);
        else if (!EntryPrices.TryCharge(account, price, multiplier, out keys, out reservedDay))
            return Refuse(account, asked, EntryPrices.NotEnough, price.key);
        // The boost is fixed here and stored with the entry. Without one, the factor is 1 and the
        // id is empty.
        ModeBoost? boost = Boosts.Find(account, price.mode);
        EventEntry entry = own.Open(
            account,
            new()
            {
                boost = boost?.rewardMultiplier ?? 1,
                boostId = boost?.Name ?? "",
                id = asked.attemptId,
                mode = price.mode,
                level = asked.level,
                multiplier = multiplier,
                key = price.key,
                keys = keys,
                isForAdvertisement = asked.entryViaDailyAdSlot,
                reservedDay = reservedDay,
            }
        );
        return Tell(account, Describe(account, entry, asked), price.key);
    }

    /// <param name="price">The key of the mode, whose present price the game shows then.</param>
    static RunBeginEventAttemptV2Response Refuse(
        Account account,
        RunBeginEventAttemptV2Request asked,
        string error,
        string? price = null,
        bool isForGood = false
    ) =>
        Tell(
            account,
            new()
            {
                error = error,
                attemptId = asked.attemptId,
                mode = asked.mode,
                terminal = isForGood,
            },
            price
        );

    /// <summary>
    /// Works from the stored entry, not from the request, except for the mode and the app version,
    /// which are echoed. Tell adds the balances.
    /// </summary>
    static RunBeginEventAttemptV2Response Describe(
        Account account,
        EventEntry entry,
        RunBeginEventAttemptV2Request asked
    ) =>
        new()
        {
            ok = true,
            attemptId = entry.id,
            mode = asked.mode,
            level = entry.level,
            rewardMultiplier = entry.multiplier,
            eventRewardMultiplier = entry.boost,
            eventRewardBoostId = entry.boostId,
            appVersion = asked.appVersion,
            serverKstDate = account.Day,
            entryAuthorized = true,
            charged = entry.keys > 0,
            entryViaDailyAdSlot = entry.isForAdvertisement,
            entryDailyAdSlotReserved = entry.reservedDay.Length > 0,
            entryCostType = entry.key,
            entryCostAmount = entry.keys,
            refundKeyType = entry.key,
            refundAmount = entry.Refund,
        };

    /// <summary>Why the entry is refused; null if it is allowed and the game has shown the right price.</summary>
    static string? Refusal(Account account, RunBeginEventAttemptV2Request asked, ModeEntry price, int multiplier)
    {
        // The checks run in the order lock, membership, advertisement, price, and the first that
        // fails is reported. Levels run from 1 to the highest open one.
        if (
            !ModeProgress.IsOpen(account, price.mode)
            || asked.level < 1
            || asked.level > ModeProgress.HighestOpen(account, price.mode)
        )
            return Locked;
        if (!EntryPrices.IsAllowed(account, multiplier))
            return EntryPrices.NoMember;
        int used = AdvertisementCounts.EntriesBeforeNext(account, price.key);
        // With a limit of 2, for example, a count of 0 or 1 passes and 2 is refused.
        if (asked.entryViaDailyAdSlot && (!price.hasAdvertisement || used >= account.Economy.eventAdEntriesADay))
            return Used;
        // This must run before the advertisement is counted, because KeysFor depends on that
        // count. If the price is 2 keys and the multiplier makes it 3 times as much, the game must
        // have expected 6 of the same key; for an advertisement it must have expected 0.
        int keys = asked.entryViaDailyAdSlot ? 0 : EntryPrices.KeysFor(account, price, multiplier);
        bool hasReadPrice = asked.expectedEntryCostType == price.key && asked.expectedEntryCostAmount == keys;
        return hasReadPrice ? null : OtherPrice;
    }

    /// <summary>Enters a free mode. The game can do that offline too, and reports it later.</summary>
    [Function("runBeginEventAttempt", "attemptId")]
    static RunBeginEventAttemptResponse BeginFree(Account account, RunBeginEventAttemptRequest asked)
    {
        // PriceOf returns null both for a free mode and for an unknown name, so the name has to be
        // checked separately.
        if (
            Requests.Named<GameModeType>(asked.mode) is not { } mode
            || EntryPrices.PriceOf(account, asked.mode) is not null
        )
            throw new RefusedException("INVALID_ARGUMENT", NotPaid);
        if (!ModeProgress.IsOpen(account, mode))
            return new() { attemptId = asked.attemptId, error = Locked };
        EventEntries own = account.Get<EventEntries>();
        // A known id keeps its stored entry. Unlike in Begin, a level that is too high is lowered
        // instead of refused: 9 becomes 5 if 5 is the highest open.
        if (own.Find(asked.attemptId) is null)
            own.Open(
                account,
                new()
                {
                    id = asked.attemptId,
                    mode = mode,
                    level = Math.Clamp(asked.level, 1, ModeProgress.HighestOpen(account, mode)),
                }
            );
        return new() { ok = true, attemptId = asked.attemptId };
    }

    [Function("gameRunRefundPaidEventEntry", "attemptId", Again = nameof(TellRefundAgain))]
    static RunRefundEventAttemptV2Response GiveBack(Account account, RunRefundEventAttemptV2Request asked)
    {
        EventEntries own = account.Get<EventEntries>();
        EventEntry? entry = own.Find(asked.attemptId);
        var answer = new RunRefundEventAttemptV2Response
        {
            ok = true,
            attemptId = asked.attemptId,
            terminal = true,
            serverKstDate = account.Day,
        };
        if (entry is null)
        {
            // The request that pays for this entry may still be on its way, and must then be refused.
            own.Open(account, new() { id = asked.attemptId, state = EntryState.NeverPaid });
            // The answer stays ok although no keys move, since nothing had been charged.
            answer.status = "cancelledBeforeCharge";
            return answer;
        }
        answer.mode = $"{entry.mode}";
        // The entry is closed before the purse is touched, and a failure returns here without
        // adding keys.
        if (!entry.TryClose(account, out answer.entryDailyAdSlotReleased))
        {
            answer.ok = false;
            answer.status = "notRefundable";
            answer.error = entry.state == EntryState.Won ? "ERR_ALREADY_CLAIMED" : "ERR_NOT_CHARGED";
            return answer;
        }
        Purse.Of(account).Add(entry.key, entry.Refund);
        answer.status = "refunded";
        answer.refundedToWallet = true;
        // Has to be set before TellRefundAgain, which fills in the advertisement count only if
        // there is a key type.
        answer.rewardKeyType = entry.key;
        answer.rewardAmount = entry.Refund;
        return TellRefundAgain(account, answer);
    }

    /// <summary>Fills the current keys into a repeated answer.</summary>
    static RunBeginEventAttemptV2Response TellAgain(Account account, RunBeginEventAttemptV2Response first)
    {
        // The entry has ended in the meantime, so a run with it would bring no reward.
        if (account.Get<EventEntries>().Find(first.attemptId) is not { state: EntryState.Open })
        {
            // This also covers an entry that is no longer in the list, since null doesn't match
            // the pattern either.
            first.ok = false;
            first.entryAuthorized = false;
            first.charged = false;
            first.terminal = true;
            first.error = GivenBack;
        }
        return Tell(account, first, first.entryCostType);
    }

    /// <summary>
    /// Call it after all changes, as it reads the purse and the count at that moment. Without a
    /// price, the advertisement count is left untouched.
    /// </summary>
    static RunBeginEventAttemptV2Response Tell(Account account, RunBeginEventAttemptV2Response answer, string? price)
    {
        answer.keyBalances = Keys(account);
        if (price is not null)
            answer.dailyEventModeAdEntryCountAfter = AdvertisementCounts.EntriesOf(account, price);
        return answer;
    }

    /// <summary>
    /// The key type is empty when nothing was refunded; then only the balances are filled in.
    /// </summary>
    static RunRefundEventAttemptV2Response TellRefundAgain(Account account, RunRefundEventAttemptV2Response answer)
    {
        answer.keyBalances = Keys(account);
        if (answer.rewardKeyType.Length > 0)
            answer.dailyEventModeAdEntryCountAfter = AdvertisementCounts.EntriesOf(account, answer.rewardKeyType);
        return answer;
    }

    static EventAttemptKeyBalancesDto Keys(Account account)
    {
        Purse purse = Purse.Of(account);
        return new()
        {
            goldenKey = purse[Purse.GoldenKey],
            dimensionKey = purse[Purse.DimensionKey],
            rootKey = purse[Purse.RootKey],
        };
    }

    /// <summary>
    /// Stores a new entry. If there are too many, entries that can no longer bring a reward are removed first.
    /// </summary>
    EventEntry Open(Account account, EventEntry entry)
    {
        if (entry.id.Length is 0 or > LongestId)
            throw new RefusedException("INVALID_ARGUMENT", "An entry needs its name.");
        // This starts the time in which floors can be walked, unless it has started before.
        Journey.Of(account);
        // An old entry is removed before the new one is added, or the new one could be chosen.
        if (entries.Count >= Remembered)
            entries.Remove(
                entries.Find(old => old.state != EntryState.Open) ?? entries.Find(old => old.keys == 0) ?? entries[0]
            );
        // Added at the end, so Find and entries[0] above meet the oldest first: a finished entry
        // goes before an open one without keys, and an open paid one goes last. At 100 entries one
        // is removed and the count returns to 100.
        entries.Add(entry);
        return entry;
    }
}
