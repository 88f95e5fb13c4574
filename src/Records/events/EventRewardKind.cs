/// <summary>What players claim from an event besides its drops, in the words that are sent.</summary>
public static class EventRewardKind
{
    /// <summary>The gift of the day.</summary>
    public const string Login = "login";

    /// <summary>The reward for a run.</summary>
    public const string Participation = "participation";
}
