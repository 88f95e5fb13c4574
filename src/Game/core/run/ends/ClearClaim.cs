using Engine;
using OutGame.Backend;
using static OutGame.Backend.DurableOutboundQueue;

/// <summary>
/// Asks the server to count a cleared stage. If it doesn't know the newer function for that, or has switched it off,
/// the old one is called.
/// </summary>
static class ClearClaim
{
    public static async Task<RunConfirmClearResponse> Ask(RunConfirmClearPayload said, CancellationToken ct)
    {
        ISaveBackendClient runs = BackendClients.Save;
        if (said.useV2)
            try
            {
                RunConfirmClearResponse answer = await runs.ConfirmRunClearV2Async(
                    said.runId,
                    said.clearedStageIndex,
                    said.claimReward,
                    said.rewardMultiplier,
                    ct
                );
                if (answer.ok || !TellsUnavailable(answer.error))
                    return answer;
            }
            catch (Exception problem) when (IsUnavailable(problem))
            {
                Log.Warning($"[RunConfirmClearV2] the server doesn't know it: {problem.Message}");
            }
        return await runs.ConfirmRunClearAsync(
            said.runId,
            said.clearedStageIndex,
            said.claimReward,
            said.rewardMultiplier,
            ct
        );
    }

    /// <summary>
    /// Whether the server doesn't offer the function, and so has changed nothing. The status alone doesn't tell: a run
    /// that doesn't exist is a 404 too, but then the text is a complete answer.
    /// </summary>
    static bool IsUnavailable(Exception problem) =>
        problem switch
        {
            BackendCallException { HttpStatus: 404 } => true,
            BackendApiException refusal when refusal.IsFeatureDisabledError => true,
            BackendApiException { HttpStatus: 404, RawBody: var raw }
                when !raw.Contains("\"ok\"", StringComparison.Ordinal)
                    || !raw.Contains("\"error\"", StringComparison.Ordinal)
                    || TellsUnavailable(raw) => true,
            _ => TellsUnavailable(problem.Message),
        };

    static bool TellsUnavailable(string text) =>
        text.Contains("FEATURE_DISABLED", StringComparison.OrdinalIgnoreCase)
        || text.Contains("FUNCTION_NOT_FOUND", StringComparison.OrdinalIgnoreCase)
        || text.Contains("ENDPOINT_NOT_FOUND", StringComparison.OrdinalIgnoreCase);
}
