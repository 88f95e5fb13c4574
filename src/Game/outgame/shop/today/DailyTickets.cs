using Engine;
using OutGame.Auth;
using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>
/// Today's acceleration tickets: those in the free supply of the day, and the few that are sold for star gems.
/// </summary>
public sealed class DailyTickets : DailyCounterGift<SweepTicketDailyEconomyStatusResponse>
{
    public override ShopTab Page => ShopTab.Package;

    /// <summary>How many can still be bought today.</summary>
    public int Left { get; private set; }
    public int Price { get; private set; } = 1;
    public bool IsBuying { get; private set; }

    /// <summary>How many were asked for without an answer. They may be paid already.</summary>
    public static int Unheard =>
        Game.Own<Payments>()
            .MostUnheard(
                static quantity => Payments.WishOf(new SweepTicketPurchaseRequest { quantity = quantity }),
                MostADay
            );

    static int MostADay => UserCurrencyManager.Rules.accelerationTicketsADay;
    static FirebaseSweepTicketEconomyBackendClient Server => BackendClients.SweepTicket;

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
                Refusals.TellUnpaid(answer.Refused);
            return answer.Granted is not null;
        }
        finally
        {
            SetBuying(false);
        }

        void SetBuying(bool isBuying)
        {
            IsBuying = isBuying;
            TellChanged();
        }
    }

    /// <summary>Takes what is left after a claim or a purchase.</summary>
    public void Count(SweepTicketEconomyMutationResponse answer)
    {
        if (answer.nextResetUtcMs <= DailyResetPolicy.NowUtcMs)
        {
            // This answer has no counts, or those of a day that has ended before it came.
            ReadAgain();
            return;
        }
        Status.Expire();
        Take(answer.packageDailyCanClaim, answer.dailyTicketPurchaseRemaining, answer.nextResetUtcMs);
    }

    public override void Forget()
    {
        Left = 0;
        base.Forget();
    }

    protected override QueueItem MakeClaim(int gems, int tickets) =>
        TicketGiftMessage.Of(AuthRuntimeContext.Uid, DailyGemGift.Day, gems, tickets);

    protected override Task<ServerAnswer<SweepTicketDailyEconomyStatusResponse>> AskServer() =>
        BackendClient.Ask(Server.GetStatusAsync(CancellationToken.None));

    protected override bool CanBeTaken(SweepTicketDailyEconomyStatusResponse told) => told.packageDailyCanClaim;

    protected override void Take(SweepTicketDailyEconomyStatusResponse told)
    {
        Price = Math.Max(1, told.dailyTicketPriceStarGem);
        Take(told.packageDailyCanClaim, told.dailyTicketPurchaseRemaining, told.nextResetUtcMs);
    }

    void Take(SweepTicketEconomyMutationResponse answer, ReadTicket asked)
    {
        List<Entry> told = DailySupply.From(answer.newStarGemBalance, answer.newAccelerationTicketBalance);
        TakeOver(told, asked, answer.idempotent);
        Count(answer);
    }

    void Take(bool canClaim, int left, long nextMs)
    {
        Left = Math.Clamp(left, 0, MostADay);
        Tell(canClaim, nextMs);
    }
}
