using Engine;
using OutGame.Auth;
using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>The star gems that everybody may take once a day.</summary>
public sealed class DailyGemGift : IDailyGift, IShopPart
{
    readonly ReadEachDay<MembershipDailyStarGemStatusResponse> _status;

    public DailyGemGift() => _status = new(GameDays.ShopHour, static async () => (await AskServer()).Granted, Take);

    /// <summary>Whether the server has said how things stand. Until then nobody can take any.</summary>
    public bool IsKnown { get; private set; }
    public bool CanClaim { get; private set; }

    /// <summary>When the next ones are due, in milliseconds since 1970.</summary>
    public long NextMs { get; private set; }

    public double SecondsLeft => CanClaim ? 0 : Math.Max(0, (NextMs - DailyResetPolicy.NowUtcMs) / 1000.0);

    public event Action? Changed;

    /// <summary>The date in the key of today's claim. By it the server pays only once a day.</summary>
    public static string Day => DailyResetPolicy.DayKey(GameDays.ShopHour);

    /// <summary>What the player owns after a claim, as its answer tells it.</summary>
    /// <param name="gems">0 when the answer doesn't tell them, while 0 tickets are a count.</param>
    public static List<Entry> CountsOf(long gems, int tickets) => DailySupply.From(gems > 0 ? gems : -1, tickets);

    public Task Read() => _status.ReadAnew();

    Task IShopPart.ReadAtStart() => Read();

    public void Look(Clock clock) => _status.Look(clock);

    public Task<bool> Leave(string uid) =>
        GemGiftMessage.Leave(
            uid,
            Day,
            UserCurrencyManager.Rules.dailyStarGems,
            UserCurrencyManager.Rules.dailyAccelerationTickets
        );

    /// <summary>Finds out when the next ones are due, unless nobody has asked for any yet.</summary>
    public void ReadAgain()
    {
        if (IsKnown)
            Read().Watch("asking for the gems of the day");
    }

    /// <summary>Shows the gems as taken, since their claim is on its way.</summary>
    public void MarkTaken()
    {
        _status.Expire();
        Take(canClaim: false, DailyResetPolicy.NextResetAt(DailyResetPolicy.NowUtcMs, GameDays.ShopHour));
    }

    public async Task<bool> WasHad() => (await AskServer()).Granted is { canClaim: false };

    /// <summary>
    /// Claims the gems directly, when the queue doesn't take the claim. Null when the server can't be reached.
    /// </summary>
    public async Task<MembershipClaimDailyStarGemResponse?> Claim()
    {
        // The queue would send the same key, so the server pays once even if it hears of both.
        var request = new MembershipClaimDailyStarGemRequest { idempotencyKey = GemGiftMessage.KeyOf(Day) };
        ServerAnswer<MembershipClaimDailyStarGemResponse> said = await BackendClient.Ask(
            FirebaseMembershipBackendClient.Instance.ClaimDailyStarGemAsync(request, CancellationToken.None)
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

    public async Task<DailyGift?> ClaimNow() =>
        await Claim() is { } answer ? new(answer.ok, (int)answer.starGemAmount, answer.accelerationTicketAmount) : null;

    public void Forget()
    {
        IsKnown = false;
        CanClaim = false;
        NextMs = 0;
        _status.Forget();
        Changed.Tell("shop");
    }

    void Take(MembershipDailyStarGemStatusResponse told)
    {
        // The server may not have heard of today's claim yet.
        bool isTaken = DurableOutboundQueue.HasPending(
            AuthRuntimeContext.Uid,
            QueueItemType.MembershipClaimStarGem,
            GemGiftMessage.KeyOf(Day)
        );
        Take(
            told.canClaim && !isTaken,
            isTaken
                ? DailyResetPolicy.NextResetAt(DailyResetPolicy.NowUtcMs, GameDays.ShopHour)
                : (told.nextAvailableUtcTicks - DateTime.UnixEpoch.Ticks) / TimeSpan.TicksPerMillisecond
        );
    }

    static Task<ServerAnswer<MembershipDailyStarGemStatusResponse>> AskServer() =>
        BackendClient.Ask(FirebaseMembershipBackendClient.Instance.GetDailyStarGemStatusAsync(CancellationToken.None));

    void Take(bool canClaim, long nextMs)
    {
        IsKnown = true;
        CanClaim = canClaim;
        NextMs = nextMs;
        Changed.Tell("shop");
    }
}
