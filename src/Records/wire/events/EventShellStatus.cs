/// <summary>The state of the event whose coins foes drop.</summary>
public sealed class EventShellStatusRequest
{
    public string appVersion = "";
}

/// <summary>
/// Not sealed, because the answers to the daily bonus and to monster drops derive from it. A field
/// added here appears in both of them.
/// </summary>
public class EventShellStatusResponse
{
    public bool ok;
    public string error = "";
    public bool eventActive;
    public bool dailyBonusClaimable;
    public int dailyBonusAmount;
    public int dailyDropCount;
    public int dailyDropCap;
    public int eventCoin;
    public long popupEndsAtUtcMs;
    public int monsterDropWeight;
    public int monsterEmptyWeight;
}
