/// <summary>The time zone that the player would like.</summary>
public sealed class RewardTimeZoneRequestChangeRequest
{
    public string candidateTimeZone = "";
}
