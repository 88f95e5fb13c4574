using Engine;
using OutGame.Auth;

namespace OutGame.Backend;

/// <summary>A gift of the day, as the server tells of it.</summary>
/// <typeparam name="T">How the server says whether it can be taken.</typeparam>
public abstract class DailyCounterGift<T> : ICounterGift, IShopPart
    where T : class
{
    protected DailyCounterGift() => Status = new(GameDays.ShopHour, async () => (await AskServer()).Granted, Take);

    public abstract ShopTab Page { get; }
    public bool IsWaiting => CanClaim;

    /// <summary>The same for every gift of the day.</summary>
    public IReadOnlyList<RewardPopup.RewardItemData> Holds =>
        [
            new(ItemIDType.StarGem, Rules.dailyStarGems),
            new(ItemIDType.AccelerationTicket, Rules.dailyAccelerationTickets),
        ];

    public bool IsKnown { get; private set; }
    public bool CanClaim { get; private set; }

    /// <summary>When the next one is due, in milliseconds since 1970.</summary>
    public long NextMs { get; private set; }

    public double SecondsLeft => CanClaim ? 0 : Math.Max(0, (NextMs - DailyResetPolicy.NowUtcMs) / 1000.0);

    public event Action? Changed;

    private protected ReadEachDay<T> Status { get; }

    static Economy Rules => UserCurrencyManager.Rules;
    QueueItem Claim => MakeClaim(Rules.dailyStarGems, Rules.dailyAccelerationTickets);
    static long NextResetMs => DailyResetPolicy.NextResetAt(DailyResetPolicy.NowUtcMs, GameDays.ShopHour);

    Task IShopPart.ReadForCamp(bool isForced) => Read();

    public Task Read() => Status.ReadAnew();

    /// <summary>Reads how things stand, unless no screen has needed to know it yet.</summary>
    public void ReadAgain()
    {
        if (IsKnown)
            Read().Watch("asking for a gift of the day");
    }

    public void Look(Clock clock) => Status.Look(clock);

    public Task Give() =>
        RewardClaim.AtOnce(
            [Claim],
            Holds,
            MarkTaken,
            async () => (await AskServer()).Granted is { } told && !CanBeTaken(told),
            failure: "shop.gift_failed"
        );

    /// <summary>Shows the gift as taken, since its claim is on its way.</summary>
    public void MarkTaken()
    {
        Status.Expire();
        Tell(canClaim: false, NextResetMs);
    }

    /// <summary>Forgets how things stand, and asks the server until it has said so.</summary>
    public virtual void Forget()
    {
        IsKnown = false;
        CanClaim = false;
        NextMs = 0;
        Status.Forget();
        TellChanged();
    }

    /// <summary>Makes the claim for today's gift.</summary>
    protected abstract QueueItem MakeClaim(int gems, int tickets);

    protected abstract Task<ServerAnswer<T>> AskServer();

    protected abstract bool CanBeTaken(T told);

    /// <summary>Takes how things stand, and ends with <see cref="Tell"/>.</summary>
    protected abstract void Take(T told);

    protected void Tell(bool canClaim, long nextMs)
    {
        // The server may not have heard of today's claim yet.
        QueueItem claim = Claim;
        bool isTaken = DurableOutboundQueue.HasPending(claim.uid, claim.type, claim.idempotencyKey);
        IsKnown = true;
        CanClaim = canClaim && !isTaken;
        NextMs = isTaken ? NextResetMs : nextMs;
        TellChanged();
    }

    protected void TellChanged() => Changed.Tell("shop");
}
