namespace OutGame.Backend;

/// <summary>
/// The listeners of the events of <see cref="DurableOutboundQueue"/>, which are separate for each game.
/// </summary>
sealed class QueueListeners
{
    public Action<string, BorderBlockadeSubmitRunResponse>? RaidSubmitted;
    public Action<string, string, HeroDictionaryClaimResponse>? EntryClaimed;
}
