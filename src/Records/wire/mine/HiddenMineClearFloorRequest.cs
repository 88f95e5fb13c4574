/// <summary>A floor of the mine was cleared.</summary>
public sealed class HiddenMineClearFloorRequest
{
    /// <summary>Which one the player believes it was.</summary>
    public int expectedFloor;
    public string idempotencyKey = "";
}
