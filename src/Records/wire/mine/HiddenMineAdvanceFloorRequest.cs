/// <summary>Floors that were skipped.</summary>
public sealed class HiddenMineAdvanceFloorRequest
{
    public int amount;
    public string idempotencyKey = "";
    public string reason = "";
}
