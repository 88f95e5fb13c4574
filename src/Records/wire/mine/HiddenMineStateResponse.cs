/// <summary>How deep the player is in the hidden mine, and what he has to dig with.</summary>
public sealed class HiddenMineStateResponse
{
    public bool ok;
    public string error = "";
    public int floorProgress;
    public int goldenPickaxe;
    public int goldenPickaxeRegenTimer;
    public long lastSaveTimeTicks;
    public int maxGoldenPickaxe;
    public int regenIntervalSeconds;
    public bool idempotent;

    /// <summary>Whether the server has just taken over what the device knew.</summary>
    public bool seeded;

    /// <summary>The stone of the player's floor was found, on whatever device. There is no other one.</summary>
    public bool stoneFound;
}
