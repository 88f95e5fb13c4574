namespace Server;

/// <summary>Which blessings the account may be offered in a run, and which it has seen.</summary>
static class Blessings
{
    /// <summary>The rules of what can be found call a blessing so.</summary>
    const string Unlock = "BlessingUnlock";

    /// <summary>The blessings that the account has won. What everybody may be offered isn't among them.</summary>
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
    /// A device tries again when the answer is no, so what will never be granted is refused as a whole.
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

    /// <summary>Keeps which blessings a run has shown.</summary>
    /// <returns>How many of them were new.</returns>
    public static int Discover(Account account, IEnumerable<int> ids)
    {
        List<int> discovered = account.Get<KnownBlessings>().discovered;
        List<int> news = [.. All(account).Select(static blessing => blessing.itemID).Intersect(ids).Except(discovered)];
        discovered.AddRange(news);
        return news.Count;
    }

    /// <summary>The colours of the board lie in the same folder. They have no number.</summary>
    static IEnumerable<Blessing> All(Account account) =>
        account.Content.All<Blessing>().Where(static blessing => blessing.itemID > 0);

    static Blessing Find(Account account, int id) =>
        All(account).FirstOrDefault(blessing => blessing.itemID == id)
        ?? throw new RefusedException("INVALID_ARGUMENT", $"There is no blessing {id}.");
}
