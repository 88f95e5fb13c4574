namespace OutGame.Backend;

/// <summary>Claims a reward.</summary>
static class RewardClaim
{
    /// <summary>
    /// Claims a reward that the player sees once the server has paid it. If the answer is lost, the server is asked once
    /// more: it may have paid, and then the reward looks taken, so that the player couldn't ask again to see it.
    /// </summary>
    /// <param name="call">Called twice at most, and sends the same key both times.</param>
    public static async Task<ServerAnswer<T>> WhenPaid<T>(Func<Task<T>> call)
        where T : class
    {
        ServerAnswer<T> answer = await BackendClient.Ask(call());
        return answer.IsUnanswered ? await BackendClient.Ask(call()) : answer;
    }
}
