namespace Server;

/// <summary>The stamina that runs cost. It grows back over time up to a limit, even if nobody plays.</summary>
sealed class Stamina : GrowingStock
{
    public const string Name = "satiety";

    const string Advertisement = "ad",
        Gems = "gem";

    public bool isOpen;
    public int points;

    /// <summary>Since when the next point has been growing, in milliseconds since 1970.</summary>
    public long growsSince;
    public int spentInAll;

    /// <summary>The day to which the next counts belong.</summary>
    public string day = "";
    public int adCharges,
        gemCharges;

    protected override ref int Count => ref points;
    protected override ref long Since => ref growsSince;

    public static Stamina Of(Account account)
    {
        Stamina stamina = account.Get<Stamina>();
        StaminaRules rules = account.Economy.stamina;
        if (!stamina.isOpen)
        {
            stamina.isOpen = true;
            stamina.points = rules.atFirst;
            stamina.growsSince = stamina.fullSince = account.NowMs;
        }
        account.BringBack(ref stamina.growsSince, stamina);
        account.BringBack(ref stamina.fullSince, stamina);
        // If a membership has ended since the last request, stamina first grows up to that moment by the member's
        // limit.
        long end = Memberships.EndOf(account, Membership.Fullness);
        if (end <= account.NowMs)
            stamina.Grow(end, rules.mostWithFullness + Astra.MoreStamina(account), rules.secondsForOne);
        stamina.Grow(account.NowMs, MostOf(account), rules.secondsForOne);
        if (stamina.day != account.Day)
        {
            PastDays past = account.Get<PastDays>();
            stamina.adCharges = past.Turn(Advertisement, stamina.day, account.Day, stamina.adCharges);
            stamina.gemCharges = past.Turn(Gems, stamina.day, account.Day, stamina.gemCharges);
            stamina.day = account.Day;
        }
        return stamina;
    }

    /// <summary>The limit up to which stamina grows back.</summary>
    public static int MostOf(Account account)
    {
        StaminaRules rules = account.Economy.stamina;
        int most = Memberships.IsActive(account, Membership.Fullness) ? rules.mostWithFullness : rules.most;
        return most + Astra.MoreStamina(account);
    }

    /// <inheritdoc cref="GrowingStock.Use"/>
    /// <returns>False if there is too little.</returns>
    public static bool TrySpend(Account account, int amount, int secondsAgo = 0)
    {
        Stamina stamina = Of(account);
        if (amount < 0 || amount > stamina.points)
            return false;
        stamina.Use(
            amount,
            account.MsOf(secondsAgo),
            account.NowMs,
            MostOf(account),
            account.Economy.stamina.secondsForOne
        );
        stamina.spentInAll = (int)Math.Min(int.MaxValue, stamina.spentInAll + (long)amount);
        return true;
    }

    /// <summary>Adds stamina, even beyond the limit, for food and for purchases.</summary>
    public void Fill(long amount) => points = (int)Math.Min(int.MaxValue, points + amount);

    /// <summary>Refunds a run that couldn't be played.</summary>
    public void GiveBack(int amount)
    {
        Fill(amount);
        spentInAll -= amount;
    }

    /// <param name="secondsAgo">
    /// How long ago the player has eaten. Refills of an earlier day use up none of today.
    /// </param>
    public static bool TryAdd(Account account, int amount, string source, int secondsAgo = 0)
    {
        if (amount < 1 || !Gains.TryTake(account, Name, amount, source))
            return false;
        Stamina stamina = Of(account);
        stamina.Fill(amount);
        if (GameDays.KeyAt(account.MsOf(secondsAgo)) != account.Day)
            return true;
        if (source == Advertisement)
            stamina.adCharges++;
        if (source == Gems)
            stamina.gemCharges++;
        return true;
    }

    /// <summary>An answer with everything that the game shows, even if the request was refused.</summary>
    /// <param name="run">The run that was just paid for.</param>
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
}
