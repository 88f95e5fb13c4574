using Engine;
using OutGame.Auth;
using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>The star gems that everybody may take once a day.</summary>
public sealed class DailyGemGift : DailyCounterGift<MembershipDailyStarGemStatusResponse>
{
    public override ShopTab Page => ShopTab.Membership;

    /// <summary>The date in the key of today's claim. By it the server pays only once a day.</summary>
    public static string Day => DailyResetPolicy.DayKey(GameDays.ShopHour);

    /// <summary>What the player owns after a claim, as its answer tells it.</summary>
    /// <param name="gems">0 when the answer doesn't tell them, while 0 tickets are a count.</param>
    public static List<Entry> CountsOf(long gems, int tickets) => DailySupply.From(gems > 0 ? gems : -1, tickets);

    /// <summary>
    /// Claims the gems without the queue, for others who build on this game. Null when the server can't be reached.
    /// </summary>
    public async Task<MembershipClaimDailyStarGemResponse?> Claim()
    {
        // The queue would send the same key, so the server pays once even if it hears of both.
        var request = new MembershipClaimDailyStarGemRequest { idempotencyKey = GemGiftMessage.KeyOf(Day) };
        ServerAnswer<MembershipClaimDailyStarGemResponse> said = await BackendClient.Ask(
            BackendClients.Membership.ClaimDailyStarGemAsync(request, CancellationToken.None)
        );
        if (said.Said is not { } answer)
            return null;
        if (!answer.ok)
            return answer;
        MarkTaken();
        TakeOver(
            CountsOf(answer.newStarGemBalance, answer.newAccelerationTicketBalance),
            said.Asked,
            answer.idempotent
        );
        return answer;
    }

    protected override QueueItem MakeClaim(int gems, int tickets) =>
        GemGiftMessage.Of(AuthRuntimeContext.Uid, Day, gems, tickets);

    protected override Task<ServerAnswer<MembershipDailyStarGemStatusResponse>> AskServer() =>
        BackendClient.Ask(BackendClients.Membership.GetDailyStarGemStatusAsync(CancellationToken.None));

    protected override bool CanBeTaken(MembershipDailyStarGemStatusResponse told) => told.canClaim;

    protected override void Take(MembershipDailyStarGemStatusResponse told) =>
        Tell(told.canClaim, (told.nextAvailableUtcTicks - DateTime.UnixEpoch.Ticks) / TimeSpan.TicksPerMillisecond);
}
