/// <summary>The events that run now, or what one of them has given.</summary>
public sealed class GenericEventResponse
{
    public bool ok;
    public bool idempotent;
    public int grantedAmount;
    public int dropGrantedAmount;
    public int minigameGrantedAmount;
    public int confirmedMinigameGrantedAmount;
    public long serverNowUtcMs;

    /// <summary>Null in a list of all.</summary>
    public GenericEventStatus? status;

    public List<GenericEventStatus> events = [];
}
