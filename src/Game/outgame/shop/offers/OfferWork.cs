namespace OutGame.IAP;

/// <summary>What the player has done that may bring another offer, and how much of it the server knows.</summary>
sealed class OfferWork
{
    public Counts done;

    /// <summary>The board of prizes for which he had too few stones. Empty for none.</summary>
    public string board = "";

    Counts _told;

    /// <summary>Whether the server has to hear of more than the end of a special mode.</summary>
    public bool HasCommerce => (done with { SpecialModes = 0 }) != (_told with { SpecialModes = 0 });

    /// <summary>What the server is told now. What comes while it answers waits for the next time.</summary>
    public Untold Tell() =>
        new(
            done,
            board,
            done.Equipment != _told.Equipment,
            done.Tickets != _told.Tickets,
            done.Purchases != _told.Purchases,
            done.SpecialModes != _told.SpecialModes
        );

    public void Told(Untold sent)
    {
        _told = sent.Done;
        if (board == sent.Board)
            board = "";
    }

    public void Forget()
    {
        done = default;
        _told = default;
        board = "";
    }

    public record struct Counts(int Equipment, int Tickets, int Purchases, int SpecialModes);

    public sealed record Untold(
        Counts Done,
        string Board,
        bool Equipment,
        bool Tickets,
        bool Purchases,
        bool SpecialModes
    );
}
