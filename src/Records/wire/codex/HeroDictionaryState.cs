/// <summary>Which rewards of the hero codex the player has taken.</summary>
public sealed class HeroDictionaryStateRequest;

public class HeroDictionaryStateResponse
{
    public bool ok;
    public List<string> claimedAchievementIds = [];
}
