namespace Server;

/// <summary>What the player did with his offers, for those who look after them.</summary>
sealed class OfferEvents
{
    const int Kept = 100,
        LongestWord = 100;

    public List<OfferEvent> events = [];

    /// <returns>False for an event that is known, or whose words are longer than any of the game's.</returns>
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
