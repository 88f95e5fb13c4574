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

    /// <summary>
    /// Writes into a question what the server doesn't know yet. What comes while it answers waits for the next one.
    /// </summary>
    /// <returns>To be handed to <see cref="Told"/> when the server has answered.</returns>
    public (Counts Done, string Board) Tell(IapLimitedOfferSyncRequest question)
    {
        question.pickupReplenishmentBannerId = board;
        question.equipmentWorkCompleted = done.Equipment != _told.Equipment;
        question.ticketReplenishmentRequested = done.Tickets != _told.Tickets;
        question.commerceWorkCompleted = done.Purchases != _told.Purchases;
        question.specialModeReturn = done.SpecialModes != _told.SpecialModes;
        return (done, board);
    }

    public void Told((Counts Done, string Board) sent)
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
}
