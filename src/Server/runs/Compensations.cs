namespace Server;

/// <summary>Compensation for mistakes in earlier versions of the game. There is none so far.</summary>
static class Compensations
{
    const string Nothing = "not_eligible";

    [Function("runClaimClassicCheckpointCompensation")]
    static RunClaimClassicCheckpointCompensationResponse ClaimCheckpoints(Account account) =>
        new() { ok = true, status = Nothing };

    [Function("gameRunClaimNormalStageFirstClearCompensation")]
    static RunClaimNormalStageFirstClearCompensationResponse ClaimFirstClears(
        Account account,
        RunClaimNormalStageFirstClearCompensationRequest asked
    ) => new() { ok = true, status = Nothing };
}
