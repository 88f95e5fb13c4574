using Engine;
using OutGame.Auth;
using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>
/// Today's acceleration tickets: those in the free supply of the day, and the few that are sold for star gems.
/// </summary>
public sealed class DailyTickets : IDailyGift, IShopPart
{
    readonly ReadEachDay<SweepTicketDailyEconomyStatusResponse> _status;

    public DailyTickets() => _status = new(GameDays.ShopHour, static async () => (await AskServer()).Granted, Take);

    public bool IsKnown { get; private set; }

    /// <summary>Whether today's free supply can be taken.</summary>
    public bool CanClaim { get; private set; }

    /// <summary>How many can still be bought today.</summary>
    public int Left { get; private set; }
    public int Price { get; private set; } = 1;
    public bool IsBuying { get; private set; }

    /// <summary>When the day ends, in milliseconds since 1970.</summary>
    public long NextMs { get; private set; }

    public double SecondsLeft => CanClaim ? 0 : Math.Max(0, (NextMs - DailyResetPolicy.NowUtcMs) / 1000.0);

    public event Action? Changed;

    static int MostADay => UserCurrencyManager.Rules.accelerationTicketsADay;
    static FirebaseSweepTicketEconomyBackendClient Server => FirebaseSweepTicketEconomyBackendClient.Instance;

    public Task Read() => _status.ReadAnew();

    public Task ReadOnce() => IsKnown ? Task.CompletedTask : _status.Read();

    public void Look(Clock clock) => _status.Look(clock);

    public Task<bool> Leave(string uid) =>
        TicketGiftMessage.Leave(
            uid,
            DailyGemGift.Day,
            UserCurrencyManager.Rules.dailyStarGems,
            UserCurrencyManager.Rules.dailyAccelerationTickets
        );

    public void MarkTaken()
    {
        _status.Expire();
        CanClaim = false;
        Changed.Tell("shop");
    }

    public async Task<bool> WasHad() => (await AskServer()).Granted is { packageDailyCanClaim: false };

    public async Task<DailyGift?> ClaimNow()
    {
        // The queue would send the same key, so the server pays once even if it hears of both.
        ServerAnswer<SweepTicketEconomyMutationResponse> told = await BackendClient.Ask(
            Server.ClaimPackageDailySupplyAsync(TicketGiftMessage.KeyOf(DailyGemGift.Day), CancellationToken.None)
        );
        if (told.Said is not { } answer)
            return null;
        Take(answer, told.Asked);
        return new(answer.ok, answer.starGemAmount, answer.accelerationTicketAmount);
    }

    /// <summary>
    /// Buys tickets for star gems. If the answer is lost, the next press sends the same key, so nothing is paid twice.
    /// False when nothing was bought or nobody knows; the player reads why.
    /// </summary>
    public async Task<bool> Buy(int quantity)
    {
        // Whether any are left is for the server to say: if the last answer was lost, these may be paid already.
        SetBuying(true);
        try
        {
            ServerAnswer<SweepTicketEconomyMutationResponse> answer = await BackendClient.Pay(
                new SweepTicketPurchaseRequest { quantity = quantity },
                static (wish, ct) => Server.PurchaseDailyAsync(wish.idempotencyKey, wish.quantity, ct),
                newKey: $"sweep_ticket_purchase:{PurseCalls.NewKey}"
            );
            if (answer.Said is { } told)
                Take(told, answer.Asked);
            if (answer.Granted is { } granted)
                PopupCanvasManager.Instance.OpenRewardPopup([
                    new(ItemIDType.AccelerationTicket, granted.accelerationTicketAmount),
                ]);
            else
                PopupCanvasManager.Instance.ShowSystemMessage(answer.Sentence, SystemMessages.UsualSeconds);
            return answer.Granted is not null;
        }
        finally
        {
            SetBuying(false);
        }

        void SetBuying(bool isBuying)
        {
            IsBuying = isBuying;
            Changed.Tell("shop");
        }
    }

    /// <summary>Takes what is left after a claim or a purchase.</summary>
    public void Count(SweepTicketEconomyMutationResponse answer)
    {
        if (answer.nextResetUtcMs < 1)
        {
            // This answer has no counts, so they are read anew, unless no screen has needed them yet.
            if (IsKnown)
                Read().Watch("asking for the tickets of the day");
            return;
        }
        _status.Expire();
        Take(answer.packageDailyCanClaim, answer.dailyTicketPurchaseRemaining, answer.nextResetUtcMs);
    }

    public void Forget()
    {
        IsKnown = false;
        CanClaim = false;
        Left = 0;
        NextMs = 0;
        _status.Forget();
        Changed.Tell("shop");
    }

    void Take(SweepTicketDailyEconomyStatusResponse told)
    {
        Price = Math.Max(1, told.dailyTicketPriceStarGem);
        Take(told.packageDailyCanClaim, told.dailyTicketPurchaseRemaining, told.nextResetUtcMs);
    }

    static Task<ServerAnswer<SweepTicketDailyEconomyStatusResponse>> AskServer() =>
        BackendClient.Ask(Server.GetStatusAsync(CancellationToken.None));

    void Take(SweepTicketEconomyMutationResponse answer, ReadTicket asked)
    {
        List<Entry> told = DailySupply.From(answer.newStarGemBalance, answer.newAccelerationTicketBalance);
        TakeOver(told, asked, answer.idempotent);
        Count(answer);
    }

    void Take(bool canClaim, int left, long nextMs)
    {
        // The server may not have heard of today's claim yet.
        bool isTaken = ClaimPendingOverlay.HasPendingSweepTicketPackageDailySupply(
            AuthRuntimeContext.Uid,
            DailyGemGift.Day
        );
        IsKnown = true;
        CanClaim = canClaim && !isTaken;
        Left = Math.Clamp(left, 0, MostADay);
        NextMs = nextMs;
        Changed.Tell("shop");
    }
}
