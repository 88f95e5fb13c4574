/// <summary>When the next free draw is due, and how far the counters are that promise something.</summary>
public sealed class GachaFreeStatusResponse
{
    public long lastFreeGachaAtMs;
    public long nextFreeAvailableAtMs;
    public bool isAvailable;
    public long lastFreeStarGemAtMs;
    public int equipmentPityCount;
    public int equipmentPityTarget;
    public int equipmentPickupEventCount;
    public int equipmentPickupEventTarget;
    public int equipmentPaidRollLifetimeCount;
    public int opensUsedToday;
    public int opensRemainingToday;
    public int cooldownSeconds;
}
