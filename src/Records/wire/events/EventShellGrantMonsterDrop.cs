/// <summary>Event coins that foes have dropped.</summary>
public sealed class EventShellGrantMonsterDropRequest
{
    public string idempotencyKey = "";
    public int amount;
    public string appVersion = "";
}

/// <summary>
/// Inherits the whole state of the event, so it can be passed wherever an EventShellStatusResponse
/// is expected.
/// </summary>
public sealed class EventShellGrantMonsterDropResponse : EventShellStatusResponse
{
    public int grantedAmount;
    public bool idempotent;
}
