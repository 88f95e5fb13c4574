/// <summary>Members that the game itself doesn't use, but others who build on it may.</summary>
public partial class KarmaManager
{
    readonly Stack<object> _skillBlocks = [];

    public float PlayerProjectileSpeedMultiplier => KarmaRuntimeModifiers.Tuning.PlayerProjectileSpeedMultiplier;
    public float ZerizShopKarmaPriceMultiplier => KarmaRuntimeModifiers.Tuning.ZerizShopKarmaPriceMultiplier;

    /// <summary>Forbids the hero his skill, until each call has been answered by one of the next method.</summary>
    public void RegisterActiveSkillUseBlock()
    {
        object block = new();
        _skillBlocks.Push(block);
        KarmaRuntimeModifiers.Tune(block, static run => run.IsActiveSkillBlocked = true);
    }

    public void UnregisterActiveSkillUseBlock()
    {
        if (_skillBlocks.TryPop(out object? block))
            KarmaRuntimeModifiers.Release(block);
    }

    public void RestoreOwedKarmaChoicesAndResume() => Choices.Resume();

    /// <summary>Fractions: 0.1 for a tenth more. They replace what the same source said before.</summary>
    public void ApplyEnemyStatModifiers(
        object source,
        float attackPercent,
        float healthPercent,
        float attackSpeedPercent,
        float moveSpeedPercent
    ) => Enemies.Set(source, new(attackPercent, healthPercent, attackSpeedPercent, moveSpeedPercent));

    public void RemoveEnemyStatModifiers(object source) => Enemies.Remove(source);

    public float EnemyAttackMultiplier
    {
        get => Enemies.Factors.Attack;
        set => Enemies.Factors = Enemies.Factors with { Attack = value };
    }

    public float EnemyHealthMultiplier
    {
        get => Enemies.Factors.Health;
        set => Enemies.Factors = Enemies.Factors with { Health = value };
    }

    public float EnemyAttackSpeedMultiplier
    {
        get => Enemies.Factors.AttackSpeed;
        set => Enemies.Factors = Enemies.Factors with { AttackSpeed = value };
    }

    public float EnemyMoveSpeedMultiplier
    {
        get => Enemies.Factors.MoveSpeed;
        set => Enemies.Factors = Enemies.Factors with { MoveSpeed = value };
    }

    public static string TryGetOxStringLocalized(string? entryKey, string? fallback) =>
        UiLocalizationHelper.Find(entryKey) ?? fallback ?? "";

    public Task<bool> TryBuyStatUpgradeAsync(KarmaShopStatType type) => Task.FromResult(Levels.TryBuy(type));

    /// <param name="priceOverride">Below 0 for the price of a first purchase.</param>
    public Task<bool> TryBuyConsumableAsync(KarmaShopConsumableType type, int quantity, int priceOverride) =>
        Task.FromResult(Goods.TryBuy(type, quantity, priceOverride));

    /// <summary>The number of an entry: that of its blessing, or one below 0 for any blessing of a tier.</summary>
    public static int GetBlessUnlockCatalogKey(BlessUnlockShopEntry sold) =>
        sold.randomUnlockFromTier switch
        {
            BlessUnlockTier.Tier2 => -10902,
            BlessUnlockTier.Tier3 => -10903,
            _ => sold.targetBlessId,
        };

    /// <param name="priceOverride">Below 0 for the usual price.</param>
    public Task<bool> TryBuyBlessUnlockAsync(int catalogKey, int priceOverride) =>
        Task.FromResult(
            shopCatalog.blessUnlocks.FindLast(sold => GetBlessUnlockCatalogKey(sold) == catalogKey) is { } sold
                && Locked.TryBuy(sold, priceOverride >= 0 ? priceOverride : LockedBlessings.CostOf(sold))
        );
}
