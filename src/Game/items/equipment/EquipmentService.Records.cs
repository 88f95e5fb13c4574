public static partial class EquipmentService
{
    /// <summary>One piece that the account owns.</summary>
    public sealed class EquipmentEntryDto
    {
        public string InstanceId = "";
        public int ItemId,
            CurrentRarity,
            EnhancementLevel;

        /// <summary>The name of an <see cref="EquipmentType"/>; empty when nobody wears it.</summary>
        public string EquippedSlot = "";
        public bool IsProtected;
    }

    public sealed class EquipmentSlotLevelsDto
    {
        public int Earring,
            Necklace,
            Ring,
            Bracelet;
    }

    /// <summary>For others who keep what they have read. A part that isn't known is null.</summary>
    public sealed class EquipmentStateCache
    {
        public List<EquipmentEntryDto>? Equipment;
        public EquipmentSlotLevelsDto? SlotLevels;
    }

    public sealed class EquipmentValidationResultDto
    {
        public bool ok;
        public string error = "";
        public List<EquipmentEntryDto> equipment = [];
    }

    public sealed class UpgradeEquipmentSlotResultDto
    {
        public int Earring,
            Necklace,
            Ring,
            Bracelet;

        /// <summary>The grindstones that are left.</summary>
        public int Grindstone;
    }

    public sealed class AddEquipmentBatchEntryDto
    {
        public int ItemId,
            CurrentRarity,
            EnhancementLevel;
    }

    public sealed class MergeEquipmentBatchEntryDto
    {
        public List<string> InstanceIdsToRemove = [];
        public int NewItemId,
            CurrentRarity;
    }
}
