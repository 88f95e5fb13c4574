/*
 * Sends the raid's requests to the server by function name and brings the answers into one form
 * for the callers. Seasons and frame rewards are read through the private generic Ask, which opens
 * the reply's envelope and throws on a refusal or an unreadable reply. Bonus claims pass through
 * Claim, which settles their ok after the inherited Post. Beginning and submitting a run hand on
 * what Post returns, unchanged.
 */
using Engine;

namespace OutGame.Backend;

/// <inheritdoc/>
public sealed class FirebaseBorderBlockadeBackendClient(FirebaseHttpClient? http = null)
    : BackendClient(http),
        IBorderBlockadeBackendClient,
        IBorderBlockadeFrameRewardBackendClient
{
    /// <summary>Does nothing: there is only one route to the server, so there is nothing to probe again.</summary>
    public static void ResetScopedRouteProbe() { }

    public async Task<BorderBlockadeGetActiveEventsResponse?> GetActiveEventsAsync(
        BorderBlockadeGetActiveEventsRequest? request,
        CancellationToken ct
    )
    {
        BorderBlockadeGetActiveEventsResponse? answer = (await Ask(Read())).Said;
        // A caller that cancelled while waiting gets an exception here, even if an answer has
        // arrived.
        ct.ThrowIfCancellationRequested();
        return answer;

        async Task<BorderBlockadeGetActiveEventsResponse?> Read()
        {
            BorderBlockadeGetActiveEventsResponse? told = await Ask<BorderBlockadeGetActiveEventsResponse>(
                "gameBorderBlockadeGetActiveEvents",
                request ?? new(),
                ct
            );
            if (told is null)
                return null;
            // Ask has already thrown if the envelope's ok was false, so data that gets here counts
            // as granted, whatever its own ok said.
            told.ok = true;
            // Seasons may come under either name, and seasons wins: with none there and two in
            // events, those two are taken over; with one in seasons, events is dropped. Afterwards
            // callers need to look only at seasons.
            if (told is { seasons: [], events: { } older })
                told.seasons = older;
            told.events = null;
            return told;
        }
    }

    /// <summary>
    /// Unlike the read of the seasons, this passes the exceptions of Ask straight on to the caller.
    /// Null means granted without data.
    /// </summary>
    public async Task<BorderBlockadeFrameRewardConfigResponse?> GetFrameRewardConfigAsync(
        BorderBlockadeFrameRewardConfigRequest request,
        CancellationToken ct
    )
    {
        BorderBlockadeFrameRewardConfigResponse? answer = await Ask<BorderBlockadeFrameRewardConfigResponse>(
            "borderBlockadeFrameRewardConfigGet",
            request,
            ct
        );
        if (answer is not null)
            answer.ok = true;
        return answer;
    }

    public Task<BorderBlockadeClaimDailyBonusResponse> ClaimDailyBonusAsync(
        BorderBlockadeClaimDailyBonusRequest request,
        CancellationToken ct
    ) => Claim<BorderBlockadeClaimDailyBonusResponse>("gameBorderBlockadeClaimDailyBonus", request, ct);

    public Task<BorderBlockadeClaimParticipationBonusResponse> ClaimParticipationBonusAsync(
        BorderBlockadeClaimParticipationBonusRequest request,
        CancellationToken ct
    ) => Claim<BorderBlockadeClaimParticipationBonusResponse>("gameBorderBlockadeClaimParticipationBonus", request, ct);

    public Task<BorderBlockadeBeginRunResponse> BeginRunAsync(
        BorderBlockadeBeginRunRequest request,
        CancellationToken ct
    ) => Post<BorderBlockadeBeginRunResponse>("gameBorderBlockadeBeginRun", request, ct);

    public Task<BorderBlockadeSubmitRunResponse> SubmitRunAsync(
        BorderBlockadeSubmitRunRequest request,
        CancellationToken ct
    ) => Post<BorderBlockadeSubmitRunResponse>("gameBorderBlockadeSubmitRun", request, ct);

    async Task<T> Claim<T>(string function, BorderBlockadeBonusRequest request, CancellationToken ct)
        where T : BorderBlockadeBonusResponse, new()
    {
        T answer = await Post<T>(function, request, ct);
        // Only ever raises ok: false with an empty error becomes true, false with an error text
        // stays false, and true stays true.
        answer.ok |= answer.error.Length == 0;
        return answer;
    }

    /// <summary>
    /// Returns null if the server grants the request without any data. A reply that can't be read fails with status
    /// 404, and a refusal with status 0, as callers expect.
    /// </summary>
    async Task<T?> Ask<T>(string function, object request, CancellationToken ct)
        where T : class
    {
        // Stands outside the try, so a failure of the request itself keeps its own exception and
        // isn't reported as an unreadable reply.
        string raw = await Http.PostRawAsync(function, request, ct);
        BackendEnvelope<T>? envelope;
        try
        {
            envelope = Game.Own<WireJson>().Read<BackendEnvelope<T>>(raw);
        }
        catch (FormatException problem)
        {
            throw new BackendCallException(function, 404, "envelope parse failed: " + problem.Message, problem);
        }
        if (envelope is null)
            throw new BackendCallException(function, 404, "envelope null");
        return envelope.ok
            ? envelope.data
            : throw new BackendApiException(
                function,
                0,
                envelope.error?.code ?? "UNKNOWN",
                envelope.error?.message ?? "no error message",
                raw,
                null
            );
    }
}
