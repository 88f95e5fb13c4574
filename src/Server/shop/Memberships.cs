namespace Server;

/// <summary>The account's memberships, whether they were bought or won by playing.</summary>
sealed class Memberships
{
    const string Active = "active",
        Expired = "expired";

    /// <summary>When each membership began and when it ends, in milliseconds since 1970.</summary>
    public Dictionary<string, long> begins = [],
        ends = [];

    public static bool IsActive(Account account, string id) => EndOf(account, id) > account.NowMs;

    /// <summary>When the membership ends, in milliseconds since 1970; 0 if the player never had it.</summary>
    public static long EndOf(Account account, string id) =>
        account.Economy.memberships.Exists(one =>
            one.id == id && one.isForAllWithoutStore && account.Store == StoreMode.Closed
        )
            ? long.MaxValue
            : account.Get<Memberships>().ends.GetValueOrDefault(id);

    /// <summary>
    /// Starts the memberships that are won by clearing this stage or an earlier one. Each further victory renews them.
    /// </summary>
    /// <param name="stage">From 1.</param>
    public static void ClearStage(Account account, int stage) =>
        Win(account, membership => membership.fromStage > 0 && stage >= membership.fromStage);

    /// <summary>The same for a floor of the hidden mine.</summary>
    /// <param name="floor">From 1.</param>
    public static void ReachMineFloor(Account account, int floor) =>
        Win(account, membership => membership.fromMineFloor > 0 && floor >= membership.fromMineFloor);

    /// <summary>The letters that the active memberships bring each day.</summary>
    public static IEnumerable<DailyLetter> LettersOf(Account account) =>
        account
            .Economy.memberships.Where(membership => IsActive(account, membership.id))
            .Select(static membership => membership.dailyLetter)
            .OfType<DailyLetter>();

    /// <summary>
    /// Gives a membership that was paid for. It begins when an earlier one ends: the player may have won that while he
    /// paid, or bought it on another device.
    /// </summary>
    public static void Buy(Account account, Membership membership) =>
        Give(
            account,
            membership,
            Math.Max(account.NowMs, account.Get<Memberships>().ends.GetValueOrDefault(membership.id))
        );

    [Function("iapRestoreEntitlements")]
    static IapRestoreEntitlementsResponse Tell(Account account, IapRestoreEntitlementsRequest asked) =>
        new()
        {
            uid = account.Id,
            entitlements =
            [
                .. account
                    .Economy.memberships.Select(membership => Tell(account, membership))
                    .OfType<IapEntitlementInfo>(),
            ],
        };

    /// <summary>
    /// Tells which letters have come. Today's are in the mailbox whenever it is opened, since a game may run for days.
    /// </summary>
    [Function("gameMembershipEnsureDailyMail")]
    static MembershipEnsureDailyMailResponse SendLetters(Account account)
    {
        List<string> sent = Mailbox.Open(account).Added;
        return new()
        {
            ok = true,
            createdMailIds = sent,
            addedMailIds = sent,
        };
    }

    static void Win(Account account, Predicate<Membership> isWon)
    {
        foreach (Membership membership in account.Economy.memberships.FindAll(isWon))
        {
            Give(account, membership, account.NowMs);
            // This letter is only sent the first time.
            Mailbox.Send(account, membership.id);
        }
    }

    /// <param name="from">When its days begin, in milliseconds since 1970.</param>
    static void Give(Account account, Membership membership, long from)
    {
        // First lets stamina grow by the old membership, until now.
        Stamina.Of(account);
        Memberships own = account.Get<Memberships>();
        own.begins[membership.id] = account.NowMs;
        long end = membership.days > 0 ? from + membership.days * GameDays.DayMs : long.MaxValue;
        own.ends[membership.id] = Math.Max(own.ends.GetValueOrDefault(membership.id), end);
    }

    /// <summary>Null if the player never had the membership.</summary>
    static IapEntitlementInfo? Tell(Account account, Membership membership)
    {
        long end = EndOf(account, membership.id);
        if (end == 0)
            return null;
        bool isForEver = end == long.MaxValue;
        return new()
        {
            entitlementId = membership.id,
            status = IsActive(account, membership.id) ? Active : Expired,
            isPermanent = isForEver,
            grantedAtEpochMs = account.Get<Memberships>().begins.GetValueOrDefault(membership.id),
            expiresAtEpochMs = isForEver ? 0 : end,
        };
    }
}
