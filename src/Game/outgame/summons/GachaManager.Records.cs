/// <inheritdoc cref="GachaManager"/>
public sealed partial class GachaManager
{
    /// <summary>Something that was drawn, as a screen shows it.</summary>
    public sealed record GachaResult(Item Item, int Amount, ItemRarity Rarity)
    {
        /// <summary>The hero whose fragments these are; null for anything else.</summary>
        public PlayerType? Hero => HeroRecords.HeroOf((ItemIDType)Item.itemID);

        /// <summary>A key of the game's texts: the hero's name, or that of the thing.</summary>
        public string Title =>
            Hero is { } hero && DataManager.Instance.PlayerDB.characterStringDatabase.GetEntry(hero) is { } entry
                ? entry.displayName
                : Item.localizedName.Name;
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
