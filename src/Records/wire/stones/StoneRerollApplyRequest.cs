/// <summary>Takes over what a reroll has brought.</summary>
public sealed class StoneRerollApplyRequest
{
    public string instanceId = "";

    /// <summary>Which options have stayed.</summary>
    public List<bool> lockedMask = [];
    public List<StoneSubOptionEntryFb> subOptions = [];
    public string idempotencyKey = "";
}
