namespace OutGame.Backend;

/// <summary>A gift that can be taken once a day.</summary>
public interface ICounterGift : IFreeGift
{
    /// <summary>What the player gets.</summary>
    GivenGift Holds { get; }

    /// <summary>Whether the server has said how things stand. Until then nobody can take it.</summary>
    bool IsKnown { get; }
    bool CanClaim { get; }

    /// <summary>How long it is until the next gift.</summary>
    double SecondsLeft { get; }

    /// <summary>
    /// Puts the claim into the queue. True once it is on the disk; false when the queue doesn't take it.
    /// </summary>
    Task<bool> Leave(string uid);

    /// <summary>Shows the gift as taken, since its claim is on its way.</summary>
    void MarkTaken();

    /// <summary>
    /// Asks whether the gift was taken on another device. Must be called before the server hears of this claim.
    /// </summary>
    Task<bool> WasHad();

    /// <summary>
    /// Claims the gift directly, when the queue doesn't take the claim. Null when the server can't be reached.
    /// </summary>
    Task<GivenGift?> ClaimNow();

    /// <summary>Forgets how things stand, and asks the server until it has said so.</summary>
    void Forget();
}

public sealed record GivenGift(bool IsGiven, int StarGems, int Tickets);
