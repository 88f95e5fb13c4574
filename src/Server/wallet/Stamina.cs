namespace Server;

/// <summary>What each run costs. It grows back by itself, also while nobody plays.</summary>
sealed class Stamina
{
    public const string Name = "satiety";

    const string Advertisement = "ad",
        Gems = "gem";

    public bool isOpen;
    public int points;

    /// <summary>When the next point began to grow; in milliseconds since 1970.</summary>
    public long growsSince;
    public int spentInAll;

    /// <summary>The day that the next counts belong to.</summary>
    public string day = "";
    public int adCharges,
        gemCharges;

    public static Stamina Of(Account account)
    {
        Stamina stamina = account.Get<Stamina>();
        StaminaRules rules = account.Economy.stamina;
        if (!stamina.isOpen)
        {
            stamina.isOpen = true;
            stamina.points = rules.atFirst;
            stamina.growsSince = account.NowMs;
        }
        account.BringBack(ref stamina.growsSince, stamina);
        // Until a membership ended stamina grew higher, also when nobody looked.
        long end = Memberships.EndOf(account, Membership.Fullness);
        if (end <= account.NowMs)
            stamina.Grow(end, rules.mostWithFullness + Astra.MoreStamina(account), rules);
        stamina.Grow(account.NowMs, MostOf(account), rules);
        if (stamina.day != account.Day)
        {
            PastDays past = account.Get<PastDays>();
            stamina.adCharges = past.Turn(Advertisement, stamina.day, account.Day, stamina.adCharges);
            stamina.gemCharges = past.Turn(Gems, stamina.day, account.Day, stamina.gemCharges);
            stamina.day = account.Day;
        }
        return stamina;
    }

    /// <summary>Stamina grows back up to here.</summary>
    public static int MostOf(Account account)
    {
        StaminaRules rules = account.Economy.stamina;
        int most = Memberships.IsActive(account, Membership.Fullness) ? rules.mostWithFullness : rules.most;
        return most + Astra.MoreStamina(account);
    }

    public bool TrySpend(int amount)
    {
        if (amount < 0 || amount > points)
            return false;
        points -= amount;
        spentInAll = (int)Math.Min(int.MaxValue, spentInAll + (long)amount);
        return true;
    }

    /// <summary>Adds stamina. Food fills beyond the top, and so does what was paid for.</summary>
    public void Fill(long amount) => points = (int)Math.Min(int.MaxValue, points + amount);

    /// <summary>Gives back what was paid for a run that could not be played.</summary>
    public void GiveBack(int amount)
    {
        Fill(amount);
        spentInAll = Math.Max(0, spentInAll - amount);
    }

    public static bool TryAdd(Account account, int amount, string source)
    {
        if (amount < 1 || !Gains.TryTake(account, Name, amount, source))
            return false;
        Stamina stamina = Of(account);
        stamina.Fill(amount);
        if (source == Advertisement)
            stamina.adCharges++;
        if (source == Gems)
            stamina.gemCharges++;
        return true;
    }

    /// <summary>All that the game shows, also when a wish is refused.</summary>
    /// <param name="run">The run that was paid for just now.</param>
    public static T Tell<T>(Account account, string error = "", Run? run = null)
        where T : WalletSatietyResponse, new()
    {
        Stamina stamina = Of(account);
        int most = MostOf(account);
        Purse purse = Purse.Of(account);
        return new()
        {
            ok = error.Length == 0,
            error = error,
            satiety = stamina.points,
            maxSatiety = most,
            satietyRegenTimer =
                stamina.points >= most
                    ? 0
                    : account.Economy.stamina.secondsForOne - (account.NowMs - stamina.growsSince) / 1000f,
            lastSaveTimeTicks = account.Now.UtcTicks,
            dailyAdChargeCount = stamina.adCharges,
            dailyGemChargeCount = stamina.gemCharges,
            lastSatietyChargeDate = stamina.day,
            goldenKey = purse[Purse.GoldenKey],
            dimensionKey = purse[Purse.DimensionKey],
            rootKey = purse[Purse.RootKey],
            achievementLifetimeSatietySpent = stamina.spentInAll,
            runId = run?.id ?? "",
            runSeed = run?.seed ?? 0,
            runStartedAtTicks = run?.startedAtTicks ?? 0,
            karmaRngSeed = run?.karmaSeed ?? 0,
            karmaCatalogVersion = run is null ? "" : KarmaRngContract.CurrentCatalog,
            karmaAlgorithmVersion = run is null ? "" : KarmaRngContract.CurrentAlgorithm,
            karmaPlayerType = run?.playerType ?? 0,
        };
    }

    void Grow(long until, int most, StaminaRules rules)
    {
        if (until < growsSince)
            return;
        long grown = (until - growsSince) / (rules.secondsForOne * 1000L);
        if (points + grown >= most)
            growsSince = until;
        else
            growsSince += grown * rules.secondsForOne * 1000L;
        points = Math.Max(points, (int)Math.Min(most, points + grown));
    }
}
