/// <summary>Where an offer of the camp stands, as the server tells it.</summary>
public static class LimitedOfferStatus
{
    /// <summary>The player hasn't seen it yet, so its time hasn't begun.</summary>
    public const string New = "new";

    public const string Active = "active",
        Expired = "expired",
        Purchased = "purchased";

    /// <summary>Some servers write these words with other letter cases.</summary>
    public static bool IsIn(this IapLimitedOfferStateFb offer, string status) =>
        offer.Status.Equals(status, StringComparison.OrdinalIgnoreCase);
}
