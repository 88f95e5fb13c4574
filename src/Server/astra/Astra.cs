namespace Server;

/// <summary>
/// Upgrades of attack and health that are bought with star seeds and strengthen all heroes of the account for good.
/// </summary>
static class Astra
{
    const string Attack = "attack",
        Health = "hp",
        Reason = "astra";

    [Function("gameAstraGetState")]
    static AstraGetStateResponse Get(Account account)
    {
        AstraUpgrades upgrades = account.Get<AstraUpgrades>();
        return new()
        {
            attackLevel = upgrades.attack,
            hpLevel = upgrades.health,
            starSeedBalance = Purse.Of(account)[Purse.StarSeed],
            initialized = upgrades.InAll > 0,
        };
    }

    /// <summary>Buys the next level of attack or health. Neither can get too far ahead of the other.</summary>
    [Function("gameAstraUpgradeStat")]
    static AstraUpgradeStatResponse Upgrade(Account account, AstraUpgradeStatRequest asked)
    {
        AstraUpgrades upgrades = account.Get<AstraUpgrades>();
        if (asked.statType is not (Attack or Health))
            return Tell(account, asked.statType, error: "ERR_INVALID_STAT");
        (int level, int other) =
            asked.statType == Attack ? (upgrades.attack, upgrades.health) : (upgrades.health, upgrades.attack);
        if (level >= AstraLevels.MostOfOne || other < AstraLevels.NeededOfOther(level))
            return Tell(account, asked.statType, error: "ERR_ASTRA_LOCKED");
        int price = account
            .Content.Get<AstraProgressionConfig>(AstraProgressionConfig.ResourcePath)
            .GetUpgradeCostForLevel(level + 1);
        if (!Purse.TryChange(account, Purse.StarSeed, -price, Reason))
            return Tell(account, asked.statType, error: "ERR_NOT_ENOUGH_STAR_SEED");
        if (asked.statType == Attack)
            upgrades.attack++;
        else
            upgrades.health++;
        Journey.Of(account).version++;
        return Tell(account, asked.statType, price);
    }

    /// <summary>By how much the gifts raise the limit up to which stamina grows back.</summary>
    public static int MoreStamina(Account account) => (int)MathF.Round(Given(account, AstraRewardType.MaxSatietyFlat));

    /// <summary>The sum of all gifts of this type that the player has reached.</summary>
    public static float Given(Account account, AstraRewardType type) => Reached(account, type).Sum();

    /// <summary>The highest level of the Stardust mode that is open to the player; 0 for none.</summary>
    public static int StardustLevel(Account account) =>
        (int)MathF.Round(Reached(account, AstraRewardType.UnlockStardustTier).DefaultIfEmpty().Max());

    static IEnumerable<float> Reached(Account account, AstraRewardType type)
    {
        int reached = account.Get<AstraUpgrades>().InAll / AstraLevels.ForGift;
        return account
            .Content.Get<AstraGifts>(AstraGifts.ResourcePath)
            .rewards.Take(reached)
            .Where(gift => gift.rewardType == type)
            .Select(static gift => gift.value);
    }

    static AstraUpgradeStatResponse Tell(Account account, string stat, int price = 0, string error = "")
    {
        AstraUpgrades upgrades = account.Get<AstraUpgrades>();
        return new()
        {
            ok = error.Length == 0,
            error = error,
            statType = stat,
            cost = price,
            newAttackLevel = upgrades.attack,
            newHpLevel = upgrades.health,
            newStarSeedBalance = Purse.Of(account)[Purse.StarSeed],
        };
    }
}

/// <summary>The levels that the player has bought.</summary>
sealed class AstraUpgrades
{
    public int attack,
        health;

    public int InAll => attack + health;
}
