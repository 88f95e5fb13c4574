public sealed partial class GachaManager
{
    /// <summary>Fragments of a hero that were drawn, as a screen shows them.</summary>
    public sealed record GachaResult(Item Item, int Amount, ItemRarity Rarity)
    {
        public PlayerType Hero => HeroRecords.HeroOf((ItemIDType)Item.itemID)!.Value; // HeroDraws takes no other items.

        /// <summary>The key of the hero's name. Each hero has one.</summary>
        public string Title => DataManager.Instance.PlayerDB.characterStringDatabase.GetEntry(Hero)!.displayName;
    }

    /// <summary>When the free box opens next, and how near the player is to what many draws promise.</summary>
    public sealed class FreeGachaStatusDto
    {
        /// <summary>When the box was opened last, in ticks of UTC; 0 for never.</summary>
        public long LastFreeGachaTimeTicks;
        public int CooldownSeconds,
            OpensUsedToday;

        // Nothing reads these two: the shop counts on from the numbers above.
        public double RemainingSeconds;
        public int OpensRemainingToday;

        public int EquipmentPityCount,
            EquipmentPityTarget = 90,
            EquipmentPickupEventCount,
            EquipmentPickupEventTarget = 180,
            EquipmentPaidRollLifetimeCount;
    }

    /// <summary>Whether the player got the piece that he has chosen.</summary>
    public sealed class ClaimEquipmentPickupEventResultDto
    {
        public bool Success;
        public string Error = "";
        public int GrantedItemId;

        /// <summary>Nothing reads it: the piece comes with the list of all equipment.</summary>
        public string GrantedInstanceId = "";

        /// <summary>How many draws are counted towards the next choice. A refusal tells it too.</summary>
        public int EquipmentPickupEventCount,
            EquipmentPickupEventTarget;
    }
}
