/*
 * Holds the answers about stamina, keys and revival ads as plain fields. The types share no base,
 * so each has its own ok and error, and the three key balances stand in both SatietyResultDto and
 * KeyCurrencyResultDto. Numbers here aren't nullable: a balance of 0 looks the same as one that
 * was never filled in, so look at ok first.
 */
namespace OutGame.Backend;

public static partial class BackendCompatibilityDtos
{
    /// <summary>Stamina and keys and, after a spend, the run that was paid with it.</summary>
    public sealed class SatietyResultDto
    {
        public bool ok;
        public string? error;
        public int satiety;
        public float satietyRegenTimer;
        public int maxSatiety;
        public long lastSaveTimeTicks;
        public int dailyAdChargeCount;
        public int dailyGemChargeCount;
        public string? lastSatietyChargeDate;
        public List<EquipmentEntryDto>? equipmentEntries;
        public string? runId;
        public long runSeed;
        public long runStartedAtTicks;
        public long karmaRngSeed;
        public string? karmaCatalogVersion;
        public string? karmaAlgorithmVersion;
        public int karmaPlayerType;
        public int goldenKey;
        public int dimensionKey;
        public int rootKey;
        public int achievementLifetimeSatietySpent;
    }

    /// <summary>
    /// These names begin with a capital, unlike those of the other types here. Whatever reads or
    /// writes fields by name depends on that spelling.
    /// </summary>
    public sealed class EquipmentEntryDto
    {
        public string? InstanceId;
        public int ItemId;
        public int CurrentRarity;
        public int EnhancementLevel;
        public string? EquippedSlot;
    }

    /// <summary>
    /// The three ad counts, one for each kind of key, share the single date in
    /// lastEventModeAdEntryDate.
    /// </summary>
    public sealed class KeyCurrencyResultDto
    {
        public bool ok;
        public string? error;
        public int goldenKey;
        public int dimensionKey;
        public int rootKey;
        public string? lastKeyRefillDate;
        public int dailyEventModeAdGoldenKeyCount;
        public int dailyEventModeAdDimensionKeyCount;
        public int dailyEventModeAdRootKeyCount;
        public string? lastEventModeAdEntryDate;
    }

    public sealed class ReviveAdResultDto
    {
        public bool ok;
        public string? error;
        public int dailyReviveAdCount;
        public string? lastReviveAdDate;
        public long lastSaveTimeTicks;
    }
}
