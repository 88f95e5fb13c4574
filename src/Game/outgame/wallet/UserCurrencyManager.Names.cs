/// <summary>Members that nothing in the game uses, but other code may.</summary>
public partial class UserCurrencyManager
{
    public void NotifyStarGemChanged() => Tell(ItemIDType.StarGem);

    public void NotifyCrystalStoneChanged() => Tell(ItemIDType.CrystalStone);

    public void NotifyStarSeedChanged() => Tell(ItemIDType.StarSeed);

    public void NotifyGrindstoneChanged() => Tell(ItemIDType.Grindstone);

    public void NotifyPhantasmStoneChanged() => Tell(ItemIDType.PhantasmStone);

    public void NotifyDimensionKeyChangedFromAuthority() => Tell(ItemIDType.DimensionKey);

    public void NotifyGrindstoneUpdatedFromServerCache() => RefreshCurrencyUI();

    public Task<bool> RequestAddStarGemAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) =>
        Currencies.Change("StarGem", amount, reason, showLoading, idempotencyKey);

    public Task<bool> RequestAddGrindstoneAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) =>
        Currencies.Change("Grindstone", amount, reason, showLoading, idempotencyKey);

    public Task<bool> RequestAddPhantasmStoneAsync(
        int amount,
        string? reason,
        bool showLoading,
        string? idempotencyKey
    ) => Currencies.Change("PhantasmStone", amount, reason, showLoading, idempotencyKey);

    public Task<bool> RequestSpendCrystalStoneAsync(
        int amount,
        string? reason,
        bool showLoading,
        string? idempotencyKey
    ) => Currencies.Change("CrystalStone", -amount, reason, showLoading, idempotencyKey);

    public Task<bool> RequestSpendStarSeedAsync(int amount, string? reason, bool showLoading, string? idempotencyKey) =>
        Currencies.Change("StarSeed", -amount, reason, showLoading, idempotencyKey);

    public Task<bool> RequestSpendGrindstoneAsync(
        int amount,
        string? reason,
        bool showLoading,
        string? idempotencyKey
    ) => Currencies.Change("Grindstone", -amount, reason, showLoading, idempotencyKey);

    public Task<bool> RequestSpendPhantasmStoneAsync(
        int amount,
        string? reason,
        bool showLoading,
        string? idempotencyKey
    ) => Currencies.Change("PhantasmStone", -amount, reason, showLoading, idempotencyKey);

    public bool SuppressRunIdAssignmentForNextSatietySpend
    {
        get => Stamina.IsNextForSpecialMode;
        set => Stamina.IsNextForSpecialMode = value;
    }

    public Task<bool> TrySpendSatietyWithServerAsync(int amount, int selectedCharacterType, bool showLoading) =>
        Stamina.Spend(amount, selectedCharacterType, showLoading);

    public int DailyAdChargeCount => Server.dailyAdChargeCount;

    public int DailyGemChargeCount => Server.dailyGemChargeCount;

    /// <summary>Refills satiety after an advertisement.</summary>
    /// <param name="showLoading">Not used, since nobody has to wait.</param>
    public Task<bool> TryAdChargeSatietyWithServerAsync(int amount, bool showLoading) =>
        Task.FromResult(Refills.TryFillForAd(amount));

    public int DailyReviveAdCount => Server.dailyReviveAdCount;

    public bool CanUseEventModeAdEntryForKeyType(string? keyType) => AdEntries.IsLeft(keyType);

    public string BuildEventModeAdEntryDebugSummary() => AdEntries.Describe();
}
