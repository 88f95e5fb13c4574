namespace Server;

/// <summary>Which blessings the account has unlocked, and which ones it has seen.</summary>
static class Blessings
{
    /// <summary>The name by which the rules for gains limit unlocked blessings.</summary>
    const string Unlock = "BlessingUnlock";

    /// <summary>
    /// The blessings that the account has unlocked. Those that everybody has from the start aren't among them.
    /// </summary>
    public static List<int> Unlocked(Account account) =>
        [
            .. account.Get<KnownBlessings>().unlocked,
            .. from blessing in All(account)
            where
                blessing.IsFromBoss
                && BossKills.Count(account, blessing.bossChapterId, blessing.bossStageIndex)
                    >= blessing.requiredBossKillCount
            select blessing.itemID,
        ];

    [Function("blessGetUnlocks")]
    static BlessUnlockResponseFb Get(Account account) =>
        new()
        {
            ok = true,
            unlockedBlessItemIds = Unlocked(account),
            discoveredBlessItemIds = account.Get<KnownBlessings>().discovered,
        };

    /// <summary>
    /// Unlocks a blessing, or locks it again. What can never be granted is refused with an exception, since a device
    /// repeats a request that is merely answered with "no".
    /// </summary>
    [Function("blessSetUnlock", Again = nameof(Get))]
    static BlessUnlockResponseFb SetUnlock(Account account, BlessSetUnlockRequest asked)
    {
        List<int> unlocked = account.Get<KnownBlessings>().unlocked;
        if (Find(account, asked.blessItemId).IsFromBoss)
            throw new RefusedException("FAILED_PRECONDITION", "That blessing is won from a boss.");
        if (!asked.unlocked)
            unlocked.Remove(asked.blessItemId);
        else if (!unlocked.Contains(asked.blessItemId))
        {
            if (!Gains.TryTake(account, Unlock, 1, ""))
                throw new RefusedException("FAILED_PRECONDITION", "Nobody could have won so many blessings by now.");
            unlocked.Add(asked.blessItemId);
        }
        return Get(account);
    }

    [Function("blessSetDiscovered", Again = nameof(Get))]
    static BlessUnlockResponseFb SetDiscovered(Account account, BlessSetDiscoveredRequest asked)
    {
        List<int> discovered = account.Get<KnownBlessings>().discovered;
        discovered.Remove(Find(account, asked.blessItemId).itemID);
        if (asked.discovered)
            discovered.Add(asked.blessItemId);
        return Get(account);
    }

    /// <summary>Notes which blessings were seen in a run.</summary>
    /// <returns>How many of them were new.</returns>
    public static int Discover(Account account, IEnumerable<int> ids)
    {
        List<int> discovered = account.Get<KnownBlessings>().discovered;
        List<int> news = [.. All(account).Select(static blessing => blessing.itemID).Intersect(ids).Except(discovered)];
        discovered.AddRange(news);
        return news.Count;
    }

    /// <summary>Records without an id are skipped: the colours of the blessing board are in the same folder.</summary>
    static IEnumerable<Blessing> All(Account account) =>
        account.Content.All<Blessing>().Where(static blessing => blessing.itemID > 0);

    static Blessing Find(Account account, int id) =>
        All(account).FirstOrDefault(blessing => blessing.itemID == id)
        ?? throw new RefusedException("INVALID_ARGUMENT", $"There is no blessing {id}.");
}
