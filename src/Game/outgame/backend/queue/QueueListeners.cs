namespace OutGame.Backend;

/// <summary>Whoever hears when something has reached the server.</summary>
sealed class QueueListeners
{
    public Action<string, BorderBlockadeSubmitRunResponse>? RaidSubmitted;
    public Action<string, string, HeroDictionaryClaimResponse>? EntryClaimed;
}
