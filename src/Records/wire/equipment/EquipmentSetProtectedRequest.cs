/// <summary>Keeps a piece of equipment from being merged or deleted.</summary>
public sealed class EquipmentSetProtectedRequest
{
    public string instanceId = "";
    public bool isProtected;
    public string idempotencyKey = "";
}
