namespace Server;

/// <summary>Records what players do with offers, for those who design them.</summary>
sealed class OfferEvents
{
    const int Kept = 100,
        LongestWord = 100;

    public List<OfferEvent> events = [];

    /// <returns>False if the event is already known, or its texts are longer than any that the game sends.</returns>
    public bool TryAdd(Account account, IapLimitedOfferEventRequest asked)
    {
        string[] words = [asked.packageId, asked.eventType, asked.eventId, asked.closeReason];
        if (words.Any(static word => word.Length > LongestWord) || events.Exists(known => known.id == asked.eventId))
            return false;
        events.Add(
            new()
            {
                id = asked.eventId,
                time = account.NowMs,
                what = asked.eventType,
                package = asked.packageId,
                reason = asked.closeReason,
            }
        );
        if (events.Count > Kept)
            events.RemoveAt(0);
        return true;
    }
}

sealed class OfferEvent
{
    public string id = "",
        what = "",
        package = "",
        reason = "";
    public long time;
}
