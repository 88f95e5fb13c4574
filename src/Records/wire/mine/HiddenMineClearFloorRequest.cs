/// <summary>A floor of the mine was cleared.</summary>
public sealed class HiddenMineClearFloorRequest
{
    /// <summary>The floor that the device believes it was.</summary>
    public int expectedFloor;
    public string idempotencyKey = "";
}
