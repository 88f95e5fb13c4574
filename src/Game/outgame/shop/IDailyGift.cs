namespace OutGame.Backend;

/// <summary>Something that costs nothing, once a day.</summary>
public interface IDailyGift
{
    event Action? Changed;

    /// <summary>Whether the server has said how things stand. Until then nobody can take it.</summary>
    bool IsKnown { get; }
    bool CanClaim { get; }

    /// <summary>Until the next one.</summary>
    double SecondsLeft { get; }

    /// <summary>
    /// Puts the claim into the queue. True once it is on the disk; false when the queue doesn't take it.
    /// </summary>
    Task<bool> Leave(string uid);

    /// <summary>The claim is on its way, and the player has it.</summary>
    void MarkTaken();

    /// <summary>On another device, as the server says. To be asked before it hears of the claim.</summary>
    Task<bool> WasHad();

    /// <summary>At once, for when the queue doesn't take the claim. Null when the server can't be reached.</summary>
    Task<DailyGift?> ClaimNow();
}

public sealed record DailyGift(bool IsGiven, int StarGems, int Tickets);
