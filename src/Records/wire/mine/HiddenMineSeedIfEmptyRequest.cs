/// <summary>What the device knows of the mine, for an account that has never been there.</summary>
public sealed class HiddenMineSeedIfEmptyRequest
{
    public int floorProgress;
    public int goldenPickaxe;
    public int goldenPickaxeRegenTimer;
    public long lastSaveTimeTicks;
    public string idempotencyKey = "";
}
