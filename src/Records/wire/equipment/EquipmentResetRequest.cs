/// <summary>Takes all equipment away.</summary>
public sealed class EquipmentResetRequest
{
    public string idempotencyKey = "";
}
