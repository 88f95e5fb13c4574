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

        public EquipmentEntryDto Copy() => (EquipmentEntryDto)MemberwiseClone();
    }

    public sealed class EquipmentSlotLevelsDto
    {
        public int Earring,
            Necklace,
            Ring,
            Bracelet;

        public EquipmentSlotLevelsDto Copy() => (EquipmentSlotLevelsDto)MemberwiseClone();
    }

    /// <summary>What is known of the account's equipment. A part that isn't known yet is null.</summary>
    public sealed class EquipmentStateCache
    {
        public List<EquipmentEntryDto>? Equipment;
        public EquipmentSlotLevelsDto? SlotLevels;

        /// <summary>Each caller gets a copy that he may change.</summary>
        public EquipmentStateCache Copy() =>
            new() { Equipment = Equipment?.ConvertAll(static piece => piece.Copy()), SlotLevels = SlotLevels?.Copy() };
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
